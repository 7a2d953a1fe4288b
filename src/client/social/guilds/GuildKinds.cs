/*
 * Keeps the choice in Flags and mirrors it in three toggles. Prepare sets both from the given
 * flags without invoking OnChanged itself; Changed reads the chosen toggle back into Flags and
 * then raises the event.
 */
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Social.Guilds;

/// <summary>Lets the player choose who can join a guild: everybody, by request, or by invitation.</summary>
public sealed class GuildKinds : Behaviour
{
    [Bound] private Toggle m_open = null!;
    [Bound] private Toggle m_byRequest = null!;
    [Bound] private Toggle m_inviteOnly = null!;

    public ZorthEvent OnChanged { get; } = new();

    /// <summary>The choice as <see cref="Group.GroupFlags"/>.</summary>
    public int Flags { get; private set; }

    public void Prepare(int flags)
    {
        Flags = flags;
        m_open.Group!.AllOff();
        // Only exact values match: with both flags set no toggle is switched on, while Flags still
        // holds the two.
        Toggle? chosen = flags switch
        {
            (int)Group.GroupFlags.GROUP_NONE => m_open,
            (int)Group.GroupFlags.GROUP_BYREQUEST => m_byRequest,
            (int)Group.GroupFlags.GROUP_INVITEONLY => m_inviteOnly,
            _ => null,
        };
        chosen?.Set(true, false);
    }

    public void Changed()
    {
        // With no toggle chosen, Flags stays as it was and no event is raised.
        if (m_open.Group!.Chosen is not { } chosen)
            return;
        Flags = (int)(chosen == m_open ? Group.GroupFlags.GROUP_NONE : chosen == m_byRequest ? Group.GroupFlags.GROUP_BYREQUEST : Group.GroupFlags.GROUP_INVITEONLY);
        OnChanged.Invoke();
    }
}
