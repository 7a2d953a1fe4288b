using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>With whom the player sails: a fleet outlives a restart; part of the account.</summary>
[Formerly("FleetBook")]
public sealed class FleetsState
{
    /// <summary>0 for nobody.</summary>
    public uint Mate;
    public DateTimeOffset Since;

    /// <summary>When the player was there last.</summary>
    public DateTimeOffset SeenAt;
}
