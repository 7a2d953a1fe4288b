using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Guilds;

/// <summary>One of the best three guilds, on the podium.</summary>
public sealed class RivalryStep : Behaviour
{
    [Bound] private Image m_boat = null!;
    [Bound] private Label m_name = null!;

    /// <param name="entry">Null if there are fewer guilds.</param>
    public void Prepare(GuildRivalryEntry? entry)
    {
        Object.Active = entry != null;
        if (entry == null)
            return;
        GuildLook.ShowBoat(m_boat, new GroupAddress(Group.Type.Guild, entry.guild_id).Repr);
        m_name.Text = entry.guild_name;
    }
}
