namespace Zorth.Practice;

/// <summary>What a guild says of itself; a part of <see cref="GuildRegisterState"/>.</summary>
public sealed class GuildDescription
{
    public string Name = "";
    public string Tag = "";
    public string Description = "";

    /// <summary>Who may join, as in messages.</summary>
    public int Flags;
    public uint MinimumInfamy;

    /// <summary>When the player founded it; the world's own guilds are older than anybody remembers.</summary>
    public DateTimeOffset? Founded;
}
