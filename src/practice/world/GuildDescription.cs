namespace Zorth.Practice;

/// <summary>Stores a guild's name, description and rules for joining; part of <see cref="GuildRegisterState"/>.</summary>
public sealed class GuildDescription
{
    public string Name = "";
    public string Tag = "";
    public string Description = "";

    /// <summary>Who may join, in bits of <see cref="Data.Group.GroupFlags"/>.</summary>
    public int Flags;

    /// <summary>The infamy that new members need; 0 for none.</summary>
    public uint MinimumInfamy;

    /// <summary>When the player founded the guild; null for simulated ones.</summary>
    public DateTimeOffset? Founded;
}
