using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The captain levels that were celebrated and paid; part of the account.</summary>
[Formerly("Ranks")]
public sealed class CaptainLevelState
{
    [Formerly("Level")]
    public uint PaidLevel = 1;
}
