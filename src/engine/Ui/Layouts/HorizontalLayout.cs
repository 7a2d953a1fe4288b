namespace Zorth.Engine;

/// <summary>Arranges its children side by side.</summary>
public class HorizontalLayout : LineLayout
{
    protected override int Along => 0;
}
