using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Lobbies;

/// <summary>The places of a team in the lobby. The host can drag players here. Free places have a button that invites others.</summary>
public sealed class LobbyTeamArea : Behaviour, IDrop
{
    [Bound] private uint m_team;
    [Bound] private SceneObject m_lobbyPlayerPrefab = null!;

    /// <summary>The places, in the order in which they are filled.</summary>
    [Bound] private List<SceneObject> m_places = [];

    private readonly List<LobbyPlayer> m_players = [];

    public IReadOnlyList<LobbyPlayer> Players => m_players;

    /// <param name="canInvite">Whether free places have the button to invite.</param>
    public void Show(IReadOnlyList<LobbyMember> members, bool canInvite)
    {
        while (m_players.Count > Math.Min(members.Count, m_places.Count))
        {
            m_players[^1].Object.Destroy();
            m_players.RemoveAt(m_players.Count - 1);
        }
        for (var i = 0; i < m_places.Count; i++)
        {
            if (i < members.Count)
            {
                if (i == m_players.Count)
                    m_players.Add(m_lobbyPlayerPrefab.Copy(m_places[i]).Require<LobbyPlayer>());
                m_players[i].Prepare(members[i]);
            }
            if (m_places[i].Find("Free") is { } free)
                free.Active = i >= members.Count && canInvite;
        }
    }

    public void OnDrop(PointerEvent e)
    {
        if (Draggable.GetDragged<LobbyPlayer>(e) is { } player)
            LobbyController.Instance?.SetPlayerTeam(player.ID, m_team);
    }
}
