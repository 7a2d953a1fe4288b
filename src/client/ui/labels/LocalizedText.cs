namespace Zorth.Client.Ui;

/// <summary>An argument for a text that depends on the language itself, such as an item's name: it is looked up each time the text is built.</summary>
public sealed class LocalizedText(Func<string?> make)
{
    /// <param name="id">The id of a text of the game.</param>
    public LocalizedText(string? id) : this(() => Localization.Instance.Get(id)) { }

    public override string ToString() => make() ?? "";
}
