namespace Zorth.Rules.Tables;

/// <summary>How a table fills rows of one type. Generated for every row type.</summary>
public interface IRow<TSelf> where TSelf : BaseRow, IRow<TSelf>, new()
{
    /// <summary>The column of this name, or null if the type has no field for it.</summary>
    static abstract Column? FindColumn(string name);

    static abstract void Read(TSelf row, Column column, string? cell);

    /// <summary>Builds look-ups once all rows are read.</summary>
    static virtual void PostProcess(DataTable<TSelf> table) { }
}
