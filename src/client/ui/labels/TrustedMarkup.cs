namespace Zorth.Client.Ui;

/// <summary>A value for a text that is markup of our own: it isn't escaped. Never for what players or servers wrote.</summary>
public sealed class TrustedMarkup(Func<string> make)
{
    public TrustedMarkup(string text) : this(() => text) { }

    public override string ToString() => make();
}
