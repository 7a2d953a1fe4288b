namespace Zorth.Engine;

/// <summary>Arranges its children one below the other.</summary>
public class VerticalLayout : LineLayout
{
    protected override int Along => 1;
}
