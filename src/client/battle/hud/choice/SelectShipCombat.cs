/*
 * Runs the choice of a ship around a battle. The list of ships is only stored when it arrives;
 * Prepare builds the buttons from it and opens the dialog, when the pre-battle phase is reported
 * or the player dies. A click on a button comes back through SelectShip, which moves the highlight
 * and sends the choice while there is time. OnUpdate watches the clock: at the deadline it sends a
 * choice that hasn't been sent yet, counts down the ship's uses and closes the dialog.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Client.Battle.Hud;

/// <summary>Lets the player choose a ship before the battle and before each respawn, if the rules allow it.</summary>
public sealed class SelectShipCombat : SingletonBehaviour<SelectShipCombat>
{
    [Bound] private SceneObject m_root = null!;
    [Bound] private SceneObject m_selectShipDialog = null!;
    [Bound] private ScrollView? m_scrollRect;
    [Bound] private string m_buttonPrefab = "ShipButtonCombat";
    private Anchor? m_respawnIndicatorAnchor;
    private readonly List<AvailableShipInfo> m_availableShips = [];
    /// <summary>
    /// Keyed by the ship's own index from the message, not by its position in the sorted list;
    /// Place is that position, which scrolling needs.
    /// </summary>
    private readonly Dictionary<uint, (int Place, ShipButtonCombat Button)> m_icons = [];
    private uint? m_selectedIndex;
    /// <summary>
    /// Zero while no respawn time is known. Outside the pre-battle phase that counts as out of time
    /// for any positive buffer.
    /// </summary>
    private uint m_respawnFrame;
    private bool m_activeShipMsgSent;
    private float m_hideTimeBuffer = 1;

    /// <summary>Whether a ship can still be chosen. True if the server hasn't sent the list yet.</summary>
    public bool ShipsAvailable() => m_availableShips.Count == 0 || m_availableShips.Exists(IsUsable);

    private static bool IsUsable(AvailableShipInfo ship) => !ship.uses_remainingSpecified || ship.uses_remaining > 0;

    protected override void OnStart()
    {
        m_respawnIndicatorAnchor = GetInParents<CombatHUD>()?.GetInChildren<Anchor>(true);
        ClearAvailableShips();
        m_respawnFrame = 0;
        m_hideTimeBuffer = StaticData.GetConfigFloatOrDefault("SHIP_SELECT_UI_HIDING_TIME_BUFFER", 1);
        this.Listen<AvailableShips>(OnAvailableShips);
        this.Listen<ArenaState>(OnArenaState);
    }

    protected override void OnEnable()
    {
        this.Listen(InstanceController.OnRespawnTimeChanged, OnRespawnTimeChanged);
        this.Listen(InstanceController.OnPlayerDeath, OnPlayerDeath);
    }

    public void ClearAvailableShips() => m_availableShips.Clear();

    private void OnAvailableShips(AvailableShips message)
    {
        m_availableShips.Clear();
        m_availableShips.AddRange(message.ships.OrderByDescending(ship => ship.power_score).ThenByDescending(ship => ship.level));
        m_selectedIndex = message.selected_index;
    }

    private void OnArenaState(ArenaState message)
    {
        if (message.state == Phase.PRE_BATTLE && PlayedMap.ArenaRules.ShipSelect())
            Prepare();
    }

    private void OnPlayerDeath(InstanceController.DeathReason reason, InstanceController.Player player, InstanceController.Player? killer, uint? weapon)
    {
        if (player.ID == PlayedMap.PlayerID && PlayedMap.ArenaRules.ShipSelect())
            Prepare();
    }

    private void OnRespawnTimeChanged(InstanceController.Player player)
    {
        if (player.ID == PlayedMap.PlayerID)
            m_respawnFrame = player.RespawnFrame ?? 0;
    }

    public void Prepare()
    {
        if (PlayedMap.PlayerIsObserver)
            return;
        m_activeShipMsgSent = false;
        m_root.DestroyChildren();
        m_icons.Clear();
        if (ResourcesCache.Load<SceneObject>(m_buttonPrefab) is not { } template)
            return;
        for (var i = 0; i < m_availableShips.Count; i++)
        {
            var made = template.Copy(m_root);
            made.Active = true;
            var button = made.Require<ShipButtonCombat>();
            button.Prepare(m_availableShips[i], this);
            m_icons[m_availableShips[i].index] = (i, button);
        }
        if (m_icons.Count > 0 && m_selectedIndex is { } selected)
        {
            if (m_availableShips.Find(ship => ship.index == selected) is { } ship && IsUsable(ship))
            {
                // Force is needed because the index equals the current one, yet the new buttons
                // have no highlight. An unchanged index isn't sent here, so OnUpdate sends it at
                // the deadline.
                SelectShip(selected, true);
            }
            else
            {
                // Forgets the missing or used-up ship first, so that nothing stays selected if no
                // ship is usable.
                m_selectedIndex = null;
                if (m_availableShips.Find(IsUsable) is { } first)
                    SelectShip(first.index, true);
            }
        }
        if (!m_selectShipDialog.Active)
            ActivateShipSelectionDialog(true);
    }

    public void SelectShip(int index, bool force) => SelectShip((uint)index, force);

    public void SelectShip(uint index, bool force)
    {
        if (m_selectedIndex == index && !force)
            return;
        if (m_selectedIndex is { } old && m_icons.TryGetValue(old, out var before))
            before.Button.SetSelected(false);
        if (m_icons.TryGetValue(index, out var now))
            now.Button.SetSelected(true);
        // Must come before the assignment below, since only a changed index is sent.
        if (m_selectedIndex != index && !IsOutOfTimeForSelectingShip() && !PlayedMap.PlayerIsObserver)
            SendActiveShipMsg(index);
        m_selectedIndex = index;
    }

    public void SendActiveShipMsg(uint index)
    {
        InstanceController.ChooseShip(index);
        m_activeShipMsgSent = true;
    }

    /// <summary>
    /// Before the battle the arena's remaining time decides, later the respawn frame. With a buffer
    /// of 1, 10 frames per second and a respawn at frame 500, time is out from frame 491, as 10 +
    /// 491 &gt; 500.
    /// </summary>
    public bool IsOutOfTimeForSelectingShip() => ArenaController.Instance is { IsPreBattleState: true } arena
        ? arena.TimeRemaining < m_hideTimeBuffer
        : m_hideTimeBuffer * Frames.PerSecond + BattleClock.Frame.Id > m_respawnFrame;

    protected override void OnUpdate()
    {
        // An empty list counts as available, so its dialog closes at the deadline too. With ships
        // listed but none usable, it isn't closed here.
        if (!m_selectShipDialog.Active || !ShipsAvailable() || !IsOutOfTimeForSelectingShip())
            return;
        if (m_selectedIndex is { } index)
        {
            if (!m_activeShipMsgSent && !PlayedMap.PlayerIsObserver)
                SendActiveShipMsg(index);
            UseUp(index);
        }
        m_selectShipDialog.Active = false;
        m_respawnFrame = 0;
    }

    /// <summary>
    /// Lowers the count locally, so that a Prepare before the next list shows one use less. Ships
    /// without a limit are left alone, and the count can't drop below zero.
    /// </summary>
    private void UseUp(uint index)
    {
        if (m_availableShips.Find(ship => ship.index == index) is { uses_remainingSpecified: true, uses_remaining: > 0 } used)
            used.uses_remaining--;
    }

    public void ActivateShipSelectionDialog(bool state)
    {
        // Moves the player's countdown above the list of ships.
        m_respawnIndicatorAnchor?.MoveTo(new System.Numerics.Vector2(0.5f, 0.65f));
        m_selectShipDialog.Active = state;
        // Scrolls to the chosen ship as a share of the list: with 5 ships, Place 2 gives 2 / 4 =
        // 0.5. The Max avoids a division by zero with a single ship.
        if (state && m_scrollRect != null && m_selectedIndex is { } index && m_icons.TryGetValue(index, out var chosen))
            m_scrollRect.HorizontalPosition = chosen.Place / (float)Math.Max(m_icons.Count - 1, 1);
    }
}
