using System.Collections;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows a player's ship on the bar at the top, and in the lists of the results.</summary>
public sealed class StatusBarPlayerIndicator : Behaviour
{
    public static readonly Colour PlayerColor = new(1, 0.8f, 0);

    [Bound] private Image m_picture = null!;

    /// <summary>Whether it is in a list of the results, where the picture of a sunk ship is darkened in another way.</summary>
    [Bound] private bool m_isImage;
    [Bound] private SceneObject m_dead = null!;
    [Bound] private Label? m_name;
    [Bound] private Image? m_fleetIcon;
    [Bound] private Sprite[] m_fleetIcons = [];
    [Bound] private SceneObject? m_flag;
    [Bound] private RespawnIndicator? m_respawnIndicator;
    [Bound] private Healthbar? m_healthbar;
    [Bound] private Sprite? m_unknownShipSprite;

    /// <summary>Marks the followed player's card.</summary>
    [Bound] private SceneObject? m_own;
    private static readonly Colour s_sunkColour = Colour.Parse("#9DB2C0");
    private Colour m_usualColour = PlayerColor;
    private uint m_playerID, m_shipID;
    private bool m_isEnemy, m_isDead;

    public void Init(ArenaInfo.Player player)
    {
        m_playerID = player.user_id;
        m_isEnemy = PlayedMap.ArenaInfo?.teams.ElementAtOrDefault((int)PlayedMap.EnemyTeam)?.players.Contains(player) == true;
        if (BaseItemRow.GetRow<ShipRow>(player.ship) is { } row)
        {
            m_shipID = row.ID;
            SetShipIcon(row);
        }
        if (m_name != null)
        {
            m_name.Text = player.name;
            // A name of two words gets two lines; a single long word is cut off instead of broken.
            m_name.Wraps = player.name.Contains(' ');
            ShowName();
            this.Listen(ZorthOptions.Changed, ShowName);
            m_usualColour = m_name.Colour;
        }
        if (m_fleetIcon != null)
        {
            var fleet = player.fleet_idSpecified ? m_fleetIcons.ElementAtOrDefault((int)player.fleet_id - 1) : null;
            m_fleetIcon.Sprite = fleet;
            m_fleetIcon.Object.Active = fleet != null;
        }
        SetDead(false, resultsScreen: false);
        m_respawnIndicator?.Prepare(player.user_id);
        if (Object.ActiveInScene)
            StartRoutine(ChangeSpriteWhenBattleStarts(player.user_id));
    }

    /// <summary>Gives the name more room in a long row: it may extend over the neighbouring ships.</summary>
    /// <param name="aside">The additional width on each side.</param>
    /// <param name="lower">By how much the name moves down, so that neighbouring names don't overlap.</param>
    public void SpreadName(float aside, float lower)
    {
        if (m_name is not { } name)
            return;
        name.Wraps = false;
        var rect = name.Object.Rect;
        (rect.OffsetMin, rect.OffsetMax) = (rect.OffsetMin - new Vector2(aside, lower), rect.OffsetMax + new Vector2(aside, -lower));
    }

    private void ShowName() => m_name?.Object.Active = ZorthOptions.GetBool("controls.show_player_names");

    /// <summary>Shows a ship's picture. If players choose their ships before the battle, those of the other team stay hidden until it starts.</summary>
    public void SetShipIcon(ShipRow row)
    {
        var hidden = m_isEnemy && PlayedMap.ArenaRules.ShipSelect()
            && ArenaController.Instance is { ArenaState: 0 or ArenaState.State.PRE_BATTLE };
        m_picture.Sprite = hidden ? m_unknownShipSprite : ShipIcon.SmallIcon(row);
        m_picture.Mirrored = !m_isImage && !hidden && m_isEnemy;
    }

    public void SetDead(bool dead, bool resultsScreen)
    {
        var respawns = PlayedMap.ArenaRules.Respawns();
        var (grey, alpha) = m_isImage ? (!dead ? 1 : resultsScreen ? 0.5f : 0, 1f) : (dead && !respawns ? 0f : 1, dead && respawns ? 0.5f : 1);
        m_picture.Colour = new Colour(grey, grey, grey, alpha);
        m_dead.Active = dead && !respawns;
        m_isDead = dead;
        MarkFollowed();
    }

    private void MarkFollowed()
    {
        var isFollowed = m_playerID == PlayedMap.PreferredPlayerToObserve;
        m_own?.Active = isFollowed;
        m_name?.Colour = m_isDead ? s_sunkColour : isFollowed ? PlayerColor : m_usualColour;
    }

    private IEnumerator ChangeSpriteWhenBattleStarts(uint playerID)
    {
        while (true)
        {
            if (ArenaController.Instance is { ArenaState: not 0 and not ArenaState.State.PRE_BATTLE }
                && InstanceController.Instance?.Players.GetValueOrDefault(playerID)?.ActiveBoat is { } boat)
            {
                SetShipIcon(boat.ShipRow);
                yield break;
            }
            yield return Wait.EndOfFrame;
        }
    }

    protected override void OnLateUpdate()
    {
        if (InstanceController.Instance?.Players.GetValueOrDefault(m_playerID) is not { ActiveBoat: { } boat } player)
            return;
        if (boat.HP is { } hp)
            SetHealth(hp, (int)player.HP);
        if (boat.ShipRow.ID == m_shipID || m_isEnemy && ArenaController.Instance is null or { IsPreBattleState: true })
            return;
        m_shipID = boat.ShipRow.ID;
        SetShipIcon(boat.ShipRow);
    }

    public void SetHealth(int current, int maximum)
    {
        m_healthbar?.SetValue(Math.Max(current, 0), true);
        m_healthbar?.SetMaxValue(maximum, true);
    }

    protected override void OnEnable()
    {
        this.Listen(ArenaController.PlayerHasFlag, PlayerHasFlag);
        this.Listen(ArenaController.PlayerLostFlag, PlayerLostFlag);
        this.Listen(ObserverCameraController.OnSwitched, _ => MarkFollowed());
        // Another player may have been followed since the bar was hidden.
        if (m_playerID != 0)
            MarkFollowed();
    }

    public void PlayerHasFlag(uint playerID, uint team)
    {
        if (playerID == m_playerID)
            m_flag?.Active = true;
    }

    public void PlayerLostFlag(uint playerID, uint team)
    {
        if (playerID == m_playerID)
            m_flag?.Active = false;
    }
}
