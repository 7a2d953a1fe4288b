namespace Zorth.Client.Ui;

/// <summary>A value for a text that is markup of our own: it isn't escaped. Never for what players or servers wrote.</summary>
public sealed record TrustedMarkup(string Text)
{
    public override string ToString() => Text;
}
