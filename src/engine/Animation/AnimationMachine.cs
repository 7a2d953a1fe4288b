/*
 * Reads a state machine from XML and holds it as plain data for playing. Read finds the file and
 * Parse goes through the root's children in order, handing states to ReadState and transitions to
 * ReadTransition. Both look names up in Parameters, so a parameter has to stand before whatever
 * uses it. States may refer to later ones, because the targets are checked only when everything
 * has been read. Malformed content ends in a FormatException with the name of the file.
 */
using System.Globalization;
using System.Xml;
using System.Xml.Linq;

namespace Zorth.Engine;

/// <summary>A state machine that an <see cref="Animator"/> plays: states with animations, and the transitions between them. Read from content/animations.</summary>
public sealed class AnimationMachine
{
    /// <summary>
    /// The names have to match the XML elements bool, float and trigger, which Parse turns into
    /// these values regardless of case.
    /// </summary>
    internal enum ParameterKind
    {
        Bool,
        Float,
        Trigger,
    }

    /// <summary>
    /// One animated property: What is the attribute's name, and Path comes from "of", empty where
    /// that is missing.
    /// </summary>
    internal sealed record Track(string Path, string What, AnimationCurve Curve);

    internal sealed record Call(float At, string Method, string? Value);

    /// <summary>
    /// Test is '&lt;' or '&gt;' for a comparison with Value, '!' for a parameter that must not be
    /// set and '=' for one that must; the last two leave Value at 0.
    /// </summary>
    internal sealed record Condition(string Parameter, char Test, float Value);

    internal sealed record Transition(string To, Condition[] Conditions, bool AtEnd, float Fade);

    internal sealed class State
    {
        public required string Name;
        public List<Track> Tracks = [];
        public List<Call> Calls = [];
        public List<Transition> Transitions = [];
        public float Length;
        public float Speed = 1;

        /// <summary>The name of a parameter that the speed is multiplied by; a negative value plays the state backwards.</summary>
        public string? SpeedParameter;
        public bool Loops;
    }

    internal readonly Dictionary<string, ParameterKind> Parameters = [];
    internal readonly Dictionary<string, State> States = [];
    /// <summary>
    /// Transitions written directly under the root, which belong to no single state.
    /// </summary>
    internal readonly List<Transition> FromAnywhere = [];
    internal readonly Dictionary<string, float> Defaults = [];
    internal string First = "";

    static AnimationMachine() => Content.Register("animations", Read);

    private static AnimationMachine? Read(string path)
    {
        // A path may be given with or without the folder, so "animations/chest" and "chest" mean
        // the same file. Without a file the result is null, not an exception.
        var folder = path.StartsWith("animations/", StringComparison.Ordinal) ? "" : "animations";
        return Content.FileAt(folder, path + ".xml") is { } file ? Parse(Content.ReadXmlFile(file), path) : null;
    }

    public static AnimationMachine Parse(XElement root, string name = "animation")
    {
        var machine = new AnimationMachine();
        foreach (var element in root.Elements())
        {
            try
            {
                switch (element.Name.LocalName)
                {
                    case "bool" or "float" or "trigger":
                        var parameter = Text(element, "name") ?? throw new FormatException("a parameter needs a name");
                        machine.Parameters[parameter] = Enum.Parse<ParameterKind>(element.Name.LocalName, true);
                        // Defaults are numbers for all kinds: "true" becomes 1, "false" 0, other
                        // text is read as a number, and a missing value counts as 0.
                        machine.Defaults[parameter] = Text(element, "value") is { } value ? value == "true" ? 1 : value == "false" ? 0 : Number(value) : 0;
                        break;
                    case "to":
                        machine.FromAnywhere.Add(machine.ReadTransition(element));
                        break;
                    case "state":
                        machine.ReadState(element);
                        break;
                    default:
                        throw new FormatException($"<{element.Name.LocalName}> is unknown");
                }
            }
            catch (FormatException e)
            {
                // Gives the line of the root's child, even if the mistake is in an element within
                // it. The number is 0 if the XML was loaded without line information.
                throw new FormatException($"{name}.xml({((IXmlLineInfo)element).LineNumber}): {e.Message}");
            }
        }
        // Has to follow the loop, since a transition may lead to a state further down.
        foreach (var way in machine.States.Values.SelectMany(s => s.Transitions).Concat(machine.FromAnywhere))
        {
            if (!machine.States.ContainsKey(way.To))
                throw new FormatException($"{name}.xml: there is no state \"{way.To}\"");
        }
        if (machine.States.Count == 0)
            throw new FormatException($"{name}.xml has no state");
        machine.First = Text(root, "first") ?? machine.States.Keys.First();
        return machine;
    }

    private static string? Text(XElement element, string name) => element.Attribute(name)?.Value;

    private static float Number(string text) =>
        float.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : throw new FormatException($"\"{text}\" is no number");

    private void ReadState(XElement element)
    {
        var state = new State { Name = Text(element, "name") ?? throw new FormatException("a state needs a name"), Loops = Text(element, "loops") == "true" };
        // The attribute holds either a parameter's name or a number. Known parameters are tried
        // first; any other text must be a number, or reading fails.
        if (Text(element, "speed") is { } speed)
        {
            if (Parameters.ContainsKey(speed))
                state.SpeedParameter = speed;
            else
                state.Speed = Number(speed);
        }
        foreach (var part in element.Elements())
        {
            switch (part.Name.LocalName)
            {
                case "to":
                    state.Transitions.Add(ReadTransition(part));
                    break;
                case "call":
                    state.Calls.Add(new Call(Number(Text(part, "at") ?? "0"), Text(part, "method") ?? throw new FormatException("a call needs a method"), Text(part, "value")));
                    break;
                case "set":
                    // Each attribute except "of" becomes a track, so an element with "of", "x" and
                    // "y" gives two. A value without a colon is constant: "2" is read as "0:2", a
                    // single key at time 0.
                    foreach (var attribute in part.Attributes().Where(a => a.Name.LocalName != "of"))
                        state.Tracks.Add(new Track(Text(part, "of") ?? "", attribute.Name.LocalName, AnimationCurve.Parse(attribute.Value.Contains(':') ? attribute.Value : "0:" + attribute.Value)));
                    break;
                default:
                    throw new FormatException($"<{part.Name.LocalName}> is unknown");
            }
        }
        // Without a given length the state lasts until its last key or call: a curve that ends at
        // 0.5 and a call at 0.8 give 0.8. DefaultIfEmpty is needed because Max throws on an empty
        // sequence.
        state.Length = Text(element, "length") is { } length ? Number(length)
            : Math.Max(state.Tracks.Select(t => t.Curve.Length).DefaultIfEmpty(0).Max(), state.Calls.Select(c => c.At).DefaultIfEmpty(0).Max());
        // Add throws for a second state of the same name, whereas a repeated parameter replaces
        // the earlier one.
        States.Add(state.Name, state);
    }

    private Transition ReadTransition(XElement element)
    {
        var conditions = new List<Condition>();
        // The parts, separated by " and " or a semicolon, each become one condition. A missing
        // "when" gives none.
        foreach (var text in (Text(element, "when") ?? "").Split([" and ", ";"], StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            // "speed > 0.5" gives parameter speed, test '>' and value 0.5; "not open" gives open
            // with '!'; "open" alone gives '='. A text that begins with the sign has no name
            // before it, is taken whole as a name and fails the check below.
            var at = text.AsSpan().IndexOfAny('<', '>');
            var condition = at > 0 ? new Condition(text[..at].Trim(), text[at], Number(text[(at + 1)..].Trim()))
                : text.StartsWith("not ", StringComparison.Ordinal) ? new Condition(text[4..].Trim(), '!', 0)
                : new Condition(text, '=', 0);
            if (!Parameters.ContainsKey(condition.Parameter))
                throw new FormatException($"there is no parameter \"{condition.Parameter}\"");
            conditions.Add(condition);
        }
        var fade = Text(element, "fade") is { } seconds ? Number(seconds) : 0;
        // A way without conditions counts as one at the state's end, whatever "atEnd" says, as
        // nothing else would hold it back. One with conditions does so only if "atEnd" is "true".
        return new Transition(Text(element, "state") ?? throw new FormatException("a way needs a state"), [.. conditions], conditions.Count == 0 || Text(element, "atEnd") == "true", fade);
    }
}
