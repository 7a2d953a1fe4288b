namespace Zorth.Engine;

/// <summary>Children one below the other.</summary>
public class VerticalLayout : LineLayout
{
    protected override int Along => 1;
}
