/*
 * Turns the elements of the style sheet into ControlStyle objects and finds them by name. The
 * first Parse runs Read through All, and s_all keeps the resulting dictionary for later calls
 * until Forget drops it. Read hands button elements to ButtonSprites.Style and the others to
 * ReadStyle.
 */
using System.Xml.Linq;

namespace Zorth.Engine;

/// <summary>The look of a control in each of its states; read from content/sprites/styles.xml.</summary>
public sealed class ControlStyle
{
    private static Dictionary<string, ControlStyle>? s_all;

    public string Name { get; init; } = "";
    public Sprite? Normal { get; init; }
    public Sprite? Hover { get; init; }
    public Sprite? Pressed { get; init; }
    public Sprite? Off { get; init; }
    public Sprite? Chosen { get; init; }
    public Sprite? ChosenHover { get; init; }

    /// <summary>The colour of texts and symbols on the control that have no colour of their own.</summary>
    public Colour? Text { get; init; }
    public Colour? ChosenText { get; init; }
    public Colour? OffText { get; init; }

    /// <summary>How far the middle of the button's face is above the middle of the control.</summary>
    public float Lift { get; init; }
    public float PressedLift { get; init; }

    private static Dictionary<string, ControlStyle> All => s_all ??= Read();

    /// <summary>
    /// Names are compared ordinally, so "Blue" doesn't find "blue".
    /// </summary>
    public static ControlStyle Parse(string name) =>
        All.TryGetValue(name, out var style) ? style : throw new FormatException($"there is no style \"{name}\"");

    private static Dictionary<string, ControlStyle> Read()
    {
        var all = new Dictionary<string, ControlStyle>(StringComparer.Ordinal);
        // Without the file the empty dictionary is kept too, so each Parse throws until Forget is
        // called.
        if (Content.FileAt("sprites", "styles.xml") is not { } file)
            return all;
        foreach (var element in Content.ReadXmlFile(file).Elements())
        {
            // Catching inside the loop means a FormatException costs only its own element; the
            // styles after it are still read.
            try
            {
                var style = element.Name.LocalName == "button" ? ButtonSprites.Style(element) : ReadStyle(element);
                // A later style with the same name replaces the earlier one.
                all[style.Name] = style;
            }
            catch (FormatException e)
            {
                Log.Error($"content/sprites/styles.xml({((System.Xml.IXmlLineInfo)element).LineNumber}): {e.Message}");
            }
        }
        return all;
    }

    private static ControlStyle ReadStyle(XElement element)
    {
        string? Text(string name) => element.Attribute(name)?.Value;
        // A missing attribute gives null, but a path without a sprite throws, so Read logs it and
        // leaves out the whole style.
        Sprite? Look(string name) => Text(name) is { } path ? Sprite.Load(path) ?? throw new FormatException($"there is no sprite \"{path}\"") : null;
        Colour? Tone(string name) => Text(name) is { } colour ? Colour.Parse(colour) : null;
        // The invariant culture reads "1.5" as one and a half whatever the system's language.
        float Number(string name) => Text(name) is { } number ? float.Parse(number, System.Globalization.CultureInfo.InvariantCulture) : 0;
        return new ControlStyle
        {
            Name = Text("name") ?? throw new FormatException("a style needs a name"),
            Normal = Look("normal"),
            Hover = Look("hover"),
            Pressed = Look("pressed"),
            Off = Look("off"),
            Chosen = Look("chosen"),
            ChosenHover = Look("chosenHover"),
            Text = Tone("text"),
            ChosenText = Tone("chosenText"),
            OffText = Tone("offText"),
            Lift = Number("lift"),
            PressedLift = Number("pressedLift"),
        };
    }

    /// <summary>
    /// Styles already handed out stay as they are; only the next lookup reads the file again.
    /// </summary>
    internal static void Forget() => s_all = null;
}
