namespace Zorth.Client.Ui;

/// <summary>An argument for a text that contains the game's own markup and isn't escaped. Never use it for what players or servers wrote.</summary>
public sealed class TrustedMarkup(Func<string> make)
{
    public TrustedMarkup(string text) : this(() => text) { }

    public override string ToString() => make();
}
