using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Guilds;

/// <summary>One of the first three guilds, on the cups' steps.</summary>
public sealed class RivalryStep : Behaviour
{
    [Bound] private Image m_boat = null!;
    [Bound] private Label m_name = null!;

    /// <param name="entry">Null if nobody has come so far.</param>
    public void Prepare(GuildRivalryEntry? entry)
    {
        Object.Active = entry != null;
        if (entry == null)
            return;
        GuildLook.ShowBoat(m_boat, new GroupAddress(Group.Type.Guild, entry.guild_id).Repr);
        m_name.Text = entry.guild_name;
    }
}
