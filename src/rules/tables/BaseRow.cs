namespace Zorth.Rules.Tables;

/// <summary>
/// One record of a table. Its public fields are its columns, matched by exact name; what reads them is generated.
/// A row type may declare a static PostProcess that runs once over the finished table.
/// </summary>
public abstract class BaseRow
{
}
