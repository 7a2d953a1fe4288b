namespace Zorth.Engine;

/// <summary>The caret and the selection of a text field, drawn behind its letters.</summary>
internal sealed class TextCaret : Graphic
{
    private static readonly Colour s_selection = Colour.Parse("#3E9BE9/0.55");

    public TextCaret() => TakesPointers = false;

    public InputField? Field { get; set; }

    protected internal override void Build(UiMesh mesh) => Field?.BuildCaret(mesh, s_selection, Label.Cream);
}
