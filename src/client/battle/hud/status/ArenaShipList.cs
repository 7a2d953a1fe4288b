using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;
using Match = Zorth.Data.MatchType.Type;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Client.Battle.Hud;

/// <summary>Lists the ships of a team on the bar at the top, the best captain next to the clock. In a free-for-all battle the second list has all other ships.</summary>
public sealed class ArenaShipList : Behaviour
{
    private const int UsualSide = 5;
    private const float CrowdedWidth = 1.45f, NameAside = 50, NameLine = 28;

    /// <summary>How much farther from the clock a long row begins, so that the first name, which may extend beyond its ship, doesn't begin under the clock.</summary>
    private const float FirstNameRoom = 36;

    [Bound] private bool m_playerTeam;
    [Bound] private SceneObject m_classIconPrefab = null!;

    /// <summary>The row of ships. It gets wider if there are many, as far as the button in the corner allows.</summary>
    [Bound] private RectTransform m_row = null!;
    private readonly Dictionary<uint, StatusBarPlayerIndicator> m_icons = [];
    private uint m_team;

    private static bool IsFreeForAll => PlayedMap.ArenaRules.MatchType() == Match.FFA;

    /// <summary>The players of a list in their order.</summary>
    /// <param name="team">The team to list; in a free-for-all battle the one to leave out of the second list.</param>
    /// <param name="playerTeam">Whether it is the list of the player's own team.</param>
    public static IEnumerable<ArenaInfo.Player> Sorted(IReadOnlyList<ArenaInfo.Team> teams, uint team, bool playerTeam, bool freeForAll)
    {
        if (!playerTeam && freeForAll)
            return teams.Where((_, index) => index != team).SelectMany(side => side.players).OrderByDescending(p => p.infamy).ThenByDescending(p => p.captain_level);
        return (teams.ElementAtOrDefault((int)team)?.players ?? []).OrderByDescending(p => p.infamy).ThenBy(p => p.captain_level);
    }

    protected override void OnStart()
    {
        if (ArenaController.Instance == null || PlayedMap.ArenaInfo == null)
        {
            Enabled = false;
            return;
        }
        this.Listen(InstanceController.OnBoatAdded, OnBoatAdded);
        this.Listen(InstanceController.OnPlayerDeath, OnPlayerDeath);
        this.Listen(PlayedMap.OnObservedTeamChanged, Fill);
        Fill();
        if (m_icons.Count <= UsualSide)
            return;
        m_row.SetWidth(m_row.Width * CrowdedWidth);
        m_row.OffsetMin += new Vector2(FirstNameRoom, 0);
    }

    private void SpreadNames()
    {
        if (m_icons.Count <= UsualSide)
            return;
        var cards = m_icons.Values.OrderBy(icon => icon.Object.SiblingIndex).ToList();
        for (var i = 0; i < cards.Count; i++)
            cards[i].SpreadName(NameAside, i % 2 * NameLine);
    }

    private void Fill()
    {
        foreach (var icon in m_icons.Values)
            icon.Object.Destroy();
        m_icons.Clear();
        var others = !m_playerTeam && IsFreeForAll;
        if (!others)
            m_team = m_playerTeam ? PlayedMap.PlayerTeam : PlayedMap.EnemyTeam;
        foreach (var player in Sorted(PlayedMap.ArenaInfo!.teams, others ? PlayedMap.PlayerTeam : m_team, m_playerTeam, IsFreeForAll))
        {
            var made = m_classIconPrefab.Copy(Object, player.name);
            made.Active = true;
            var icon = made.Require<StatusBarPlayerIndicator>();
            icon.Init(player);
            m_icons[player.user_id] = icon;
            // The followed player always comes first, next to the clock.
            if (player.user_id == PlayedMap.PreferredPlayerToObserve)
                made.MoveFirst();
            if (InstanceController.Instance?.Players.GetValueOrDefault(player.user_id)?.ActiveBoat is not { } boat)
                continue;
            if (boat.Dead)
                icon.SetDead(true, resultsScreen: false);
            foreach (var (team, flag) in ArenaController.Instance!.Flags)
            {
                if (flag.Flag?.AnchoredTo == boat.Transform)
                    icon.PlayerHasFlag(player.user_id, team);
            }
        }
        SpreadNames();
    }

    private void OnPlayerDeath(InstanceController.DeathReason reason, InstanceController.Player player, InstanceController.Player? killer, uint? weapon)
    {
        if ((IsFreeForAll || player.Team == m_team) && m_icons.TryGetValue(player.ID, out var icon))
            icon.SetDead(true, resultsScreen: false);
    }

    private void OnBoatAdded(Boat boat)
    {
        if ((IsFreeForAll || boat.Player.Team == m_team) && m_icons.TryGetValue(boat.Player.ID, out var icon))
            icon.SetDead(false, resultsScreen: false);
    }
}
