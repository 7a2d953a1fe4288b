namespace Zorth.Engine;

/// <summary>Children side by side. Not sealed: the game has a kind of its own.</summary>
public class HorizontalLayout : LineLayout
{
    protected override int Along => 0;
}
