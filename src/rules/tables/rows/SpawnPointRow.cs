/*
 * Holds a spawn point's number and name as plain data.
 */
namespace Zorth.Rules.Tables;

public sealed partial class SpawnPointRow : BaseRow
{
    public uint ID;
    public string Name = "";
}
