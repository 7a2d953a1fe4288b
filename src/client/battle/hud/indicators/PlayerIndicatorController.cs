/*
 * Links a ship to its indicator, which is a separate object under PlayerIndicators and not a child
 * of the ship. Initialize must run first, since it finds the boat and creates the indicator; until
 * then the events and calls that arrive here have no effect. Afterwards they are passed on through
 * the Indicator property, which yields null once the indicator is gone. In the hub the component
 * removes itself and creates nothing.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Battle.Hud;

/// <summary>A component of every ship that creates its <see cref="PlayerIndicator"/> on the screen and updates it.</summary>
public sealed class PlayerIndicatorController : Behaviour, IShipSign, ITargetMark
{
    [Bound] private string m_friendlyIndicatorPrefab = "FriendlyPlayerIndicator";
    [Bound] private string m_enemyIndicatorPrefab = "EnemyPlayerIndicator";
    /// <summary>
    /// Read it through Indicator outside Initialize, since it keeps its reference after the object
    /// has been destroyed.
    /// </summary>
    private PlayerIndicator? m_indicator;
    private Boat m_boat = null!;

    /// <summary>The ship's indicator; null if it was destroyed or is about to be, as when the scene ends.</summary>
    public PlayerIndicator? Indicator => m_indicator.IsAlive() ? m_indicator.Object.Get<PlayerIndicator>() : null;

    protected override void OnCreate()
    {
        if (PlayedMap.IsHub)
        {
            Destroy();
            return;
        }
        this.Listen(FleetCommandController.OnFleetCommand, OnFleetCommand);
        this.Listen(InstanceController.OnPlayerDeath, OnPlayerDeath);
        this.Listen(PlayedMap.OnObservedTeamChanged, ChangeSides);
        this.Listen(ZorthOptions.Changed, () => Indicator?.SetName(m_boat.Player.Name, m_boat.Player.GuildTag));
    }

    /// <summary>Creates the indicator again when a spectator changes sides, since friends and enemies have different ones.</summary>
    private void ChangeSides()
    {
        if (!PlayedMap.PlayerIsObserver || Indicator is not { } old)
            return;
        // Read before the old indicator is destroyed, because the new one starts inactive and must
        // take over this state.
        var shown = old.Object.Active && !m_boat.Dead;
        // The icons are pooled, so they must be removed before the old indicator is destroyed.
        foreach (var buff in BuffSystem.Instance?.GetPlayerBuffs(m_boat.Player.ID)?.Values.SelectMany(list => list) ?? [])
            buff.RemoveIcon();
        old.Object.Destroy();
        Initialize();
        Indicator?.SetVisibility(shown);
    }

    public void Initialize()
    {
        m_boat = Require<Boat>();
        if (PlayedMap.IsHub || !PlayerIndicators.Instance.IsAlive())
            return;
        var isFriend = m_boat.Player.Team == PlayedMap.PlayerTeam;
        if (ResourcesCache.Load<SceneObject>(isFriend ? m_friendlyIndicatorPrefab : m_enemyIndicatorPrefab) is not { } template)
            return;
        var made = template.CopyDetached(m_boat.Player.Name);
        // Stays inactive during the setup and after it, until SetVisibility shows it.
        made.Active = false;
        m_indicator = made.Require<PlayerIndicator>();
        var own = InstanceController.Instance?.Players.GetValueOrDefault(PlayedMap.PlayerID);
        // Enemies get a direction arrow, friends only if they share the player's fleet. Fleet 0
        // doesn't count as shared, so two ships that both have 0 get no arrow for each other.
        m_indicator.Init(m_boat, !isFriend || m_boat.Player.Fleet != 0 && own?.Fleet == m_boat.Player.Fleet);
        made.SetParent(PlayerIndicators.Instance.Object);
        m_indicator.SetName(m_boat.Player.Name, m_boat.Player.GuildTag);
        m_indicator.SetTargeted(isTarget: false, isLocked: false);
    }

    public void SetTargeted(bool target, bool isLocked) => Indicator?.SetTargeted(target, isLocked);

    public void ShowHealthChange(int amount, bool crit, bool own, bool reflect, bool chargeBackReflect) =>
        Indicator?.ShowHealthChange(amount, crit, own, reflect, chargeBackReflect);

    private void OnFleetCommand(InstanceController.Player source, InstanceController.Player? target, Emote emote)
    {
        // A command without a target is shown over the ship of the player who gave it.
        if (m_boat != null! && (target ?? source) == m_boat.Player)
            Indicator?.ShowFleetCommand(source, emote);
    }

    private void OnPlayerDeath(InstanceController.DeathReason reason, InstanceController.Player player, InstanceController.Player? killer, uint? weapon)
    {
        // Waits one second, then fades for another, whereas OnDisable starts to fade at once.
        if (m_boat != null! && player.ActiveBoat == m_boat)
            Indicator?.FadeOut(1, 1);
    }

    protected override void OnEnable()
    {
        // The component can be enabled before Initialize has set the boat.
        if (m_boat != null!)
            Indicator?.SetVisibility(!m_boat.Dead);
    }

    protected override void OnDisable() => Indicator?.FadeOut(0, 1);

    protected override void OnDestroy()
    {
        // The indicator has another parent, so it wouldn't disappear together with the ship.
        Indicator?.Object.Destroy();
    }
}
