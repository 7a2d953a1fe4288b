namespace Zorth.Practice;

/// <summary>The captain in the player's fleet, so that the fleet outlives a restart; part of the account.</summary>
[Formerly("FleetBook")]
public sealed class FleetsState
{
    /// <summary>The captain's number; 0 without a fleet.</summary>
    public uint Mate;

    /// <summary>When the fleet was made.</summary>
    public DateTimeOffset Since;

    /// <summary>When the player was last online: the fleet ends if that is too long ago.</summary>
    public DateTimeOffset SeenAt;
}
