namespace Zorth.Practice;

/// <summary>What the player has changed among the world's guilds; part of the account.</summary>
public sealed class Membership
{
    /// <summary>The guild that the player founded; without a name there is none.</summary>
    public string Name = "";
    public string Tag = "";
    public string Description = "";
    public int Flags;
    public uint MinimumInfamy;

    /// <summary>The guild that the player is in; null is the founded one, 0 none.</summary>
    public uint? Guild;

    /// <summary>Captains who have come to another guild than their first; 0 for none.</summary>
    public Dictionary<uint, uint> Moves = [];

    /// <summary>Roles that have changed, the player's too; bits as in messages.</summary>
    public Dictionary<uint, int> Roles = [];
}
