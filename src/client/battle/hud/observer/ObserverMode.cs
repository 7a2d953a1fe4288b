/*
 * Keeps the spectator's display in step with the ship of the current observer camera. WaitForShip
 * covers the start, when the map or the camera may still be missing, and SwitchObserver covers
 * later changes of camera. Both lead to Prepare, which sets Boat and m_observedPlayerID and
 * refills the skills, the label and the neighbours. The skill and ship handlers compare ids with
 * m_observedPlayerID and ignore other players, while any player's death refreshes the neighbours.
 */
using System.Collections;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows a spectator who the watched player is, their skills, and the players before and after.</summary>
public sealed class ObserverMode : SingletonBehaviour<ObserverMode>
{
    /// <summary>
    /// Ids from here to the top of the uint range count as bots, which leaves 32,768 of them.
    /// </summary>
    private const uint FirstBot = 0xFFFF8000;

    [Bound] private ObserverSkills m_observerSkills = null!;
    [Bound] private PlayerLabel m_playerLabel = null!;
    [Bound] private Image m_nextShipIcon = null!;
    [Bound] private Image m_previousShipIcon = null!;
    [Bound] private Label m_nextPlayerName = null!;
    [Bound] private Label m_previousPlayerName = null!;
    [Bound] private RespawnIndicator? m_respawnIndicator;
    /// <summary>
    /// Null until the first Prepare, and null equals no id, so the handlers ignore events until
    /// then.
    /// </summary>
    private uint? m_observedPlayerID;

    public Boat? Boat { get; private set; }

    public ObserverSkills ObserverSkills => m_observerSkills;

    /// <summary>Whether an id is that of a human player, not of a bot.</summary>
    public static bool Humanity(uint uid) => uid < FirstBot;

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Listen(ObserverCameraController.OnSwitched, SwitchObserver);
    }

    protected override void OnEnable()
    {
        this.Listen(InstanceController.OnBoatAdded, OnBoatAdded);
        this.Listen(InstanceController.OnPlayerDeath, OnPlayerDeath);
        this.Listen(SkillController.OnSkillsCleared, OnSkillsCleared);
        this.Listen(SkillController.OnSkillDataChanged, OnSkillDataChanged);
        this.Listen(SkillController.OnWeaponSelected, OnWeaponSelected);
        StartRoutine(WaitForShip());
    }

    /// <summary>Waits until there is a ship to watch, since the player may have none yet.</summary>
    private IEnumerator WaitForShip()
    {
        while (true)
        {
            // Only a pure observer starts watching here. Anyone else just waits until a current
            // camera turns up.
            if (ObserverCameraController.Current == null && PlayedMap.PlayerIsObserver)
                ObservedShips.Begin();
            if (InstanceController.Instance is { ShowMapReceived: true } && ObserverCameraController.Current is { } current)
            {
                Prepare(current);
                yield break;
            }
            yield return null;
        }
    }

    public void SwitchObserver(ObserverCameraController camera)
    {
        // A switch that comes before the map is dropped here without loss, because WaitForShip is
        // still polling and prepares the current camera later.
        if (InstanceController.Instance is { ShowMapReceived: true })
            Prepare(camera);
    }

    private void Prepare(ObserverCameraController camera)
    {
        // A camera without a ship leaves the previous player on display.
        if (camera.Boat is not { } boat)
            return;
        Boat = boat;
        m_observedPlayerID = boat.Player.ID;
        m_respawnIndicator?.Prepare(boat.Player.ID);
        // AddSkill only appends, so without this the skills of the last watched player would stay
        // in the row.
        m_observerSkills.ClearSkills();
        // A dead ship gets an empty row, even if its player still has skills in the controller.
        if (!boat.Dead && SkillController.Instance?.Skills.GetValueOrDefault(boat.Player.ID) is { } skills)
        {
            foreach (var skill in skills.Values)
                m_observerSkills.AddSkill(skill);
            // Has to follow the loop, since SelectSkill finds only skills that were already added.
            if (SkillController.ActiveSkill(boat) is { } active)
                m_observerSkills.SelectSkill(active);
        }
        m_playerLabel.Prepare(PlayedMap.GetPlayer(boat.Player.ID) ?? new ArenaInfo.Player { name = boat.Player.Name });
        PrepareShipIcons();
    }

    private void PrepareShipIcons()
    {
        Show(ObservedShips.GetNextBoat(ObservedShips.Direction.Next, ObservedShips.AllowsEnemies), m_nextShipIcon, m_nextPlayerName);
        Show(ObservedShips.GetNextBoat(ObservedShips.Direction.Previous, ObservedShips.AllowsEnemies), m_previousShipIcon, m_previousPlayerName);
    }

    private static void Show(Boat? boat, Image icon, Label name)
    {
        // Without a neighbour the icon and the name are emptied, so the last one doesn't linger.
        icon.Sprite = boat != null ? ShipIcon.SmallIcon(boat.ShipRow) : null;
        name.Text = boat?.Player.Name ?? "";
    }

    private void OnPlayerDeath(InstanceController.DeathReason reason, InstanceController.Player player, InstanceController.Player? killer, uint? weapon)
    {
        // The dead ship may have been a neighbour, so both are looked up again, whoever died.
        if (InstanceController.Instance is { ShowMapReceived: true } && ObserverCameraController.Current != null)
            PrepareShipIcons();
    }

    private void OnBoatAdded(Boat boat)
    {
        // When the watched player gets a new ship, the view moves to the camera on that ship. The
        // old camera is switched off before the new one goes on.
        if (boat.Player.ID != m_observedPlayerID || boat.Get<ObserverCameraController>() is not { } camera)
            return;
        ObserverCameraController.Current?.Enabled = false;
        camera.Enabled = true;
    }

    private void OnSkillDataChanged(Skill skill)
    {
        if (skill.Player == m_observedPlayerID)
            m_observerSkills.AddSkill(skill);
    }

    private void OnWeaponSelected(InstanceController.Player player, Skill weapon)
    {
        if (player.ID == m_observedPlayerID)
            m_observerSkills.SelectSkill(weapon);
    }

    private void OnSkillsCleared(ClearSkills message)
    {
        if (message.player_id == m_observedPlayerID)
            m_observerSkills.ClearSkills();
    }
}
