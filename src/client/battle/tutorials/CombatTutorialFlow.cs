using System.Collections;
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Battle.Tutorials;

/// <summary>
/// The first battle, in which the player learns to steer, look, aim and fire. Its script is the state machine of the <see cref="Animator"/> on this object.
/// This class triggers its transitions by what the player does, and the script calls the public methods here. The whole battle's screen is below this object.
/// </summary>
public sealed class CombatTutorialFlow : SingletonBehaviour<CombatTutorialFlow>
{
    private const string CoPilot = "controls.copilot", StickyThrottle = "controls.sticky_throttle", AutoTarget = "controls.auto_target";

    /// <summary>A clip counts as loaded if at most this share of its cooldown is left.</summary>
    private const float MaxRemainingCooldown = 0.05f;

    [Bound] private AIPathFollower[] m_bots = [];
    [Bound] private TutorialNarrator[] m_narrators = [];

    /// <summary>The bar whose children are the skills' buttons.</summary>
    [Bound] private SceneObject? m_skills;

    /// <summary>The rings and hints that <see cref="ShowTarget"/> can show.</summary>
    [Bound] private SceneObject[] m_targets = [];

    /// <summary>The name of the map's nodes to which the co-pilot ("robot") sails when it is switched on.</summary>
    [Bound] private string m_autoPilotPath = "";

    /// <summary>The ship whose horn sounds with each text.</summary>
    [Bound] private AIPathFollower? m_speaker;
    [Bound] private string m_horn = "";

    /// <summary>The ship that the player has to sink first, and the template of the sign that marks it.</summary>
    [Bound] private AIPathFollower? m_prey;
    [Bound] private string m_preySign = "PreySign";

    /// <summary>Parts of the battle's screen that the tutorial doesn't need.</summary>
    [Bound] private SceneObject[] m_hidden = [];
    private PreySign? m_sign;
    private Animator m_animator = null!;
    private AimingReticle? m_aimingReticle;
    private bool m_aiming;

    /// <summary>Whether the current text advises to switch on the co-pilot to find the enemies. Once that is done, the next text is shown.</summary>
    private bool m_advisesCoPilot;
    private int m_enemiesLeft;
    private DateTimeOffset m_stageBegan = GameTime.LocalNow;

    /// <summary>The number of enemies that aren't sunk.</summary>
    public int EnemiesLeft => m_enemiesLeft;

    /// <summary>The name of the script's current state.</summary>
    public string State => m_animator.State;

    protected override void OnCreate()
    {
        base.OnCreate();
        m_animator = Require<Animator>();
        m_animator.Entered += _ => m_stageBegan = GameTime.LocalNow;
        m_animator.Left += LogStage;
        foreach (var part in m_hidden)
            part.Active = false;
        StartRoutine(Begin());
    }

    private IEnumerator Begin()
    {
        while (InstanceController.Instance is not { ShowMapReceived: true })
            yield return null;
        m_animator.SetTrigger("AllBoatsReady");
    }

    /// <summary>Reports that a stage was completed. The duration has only the seconds beyond whole minutes.</summary>
    private void LogStage(string stage) => Analytics.Log("tutorial_step_complete", new Dictionary<string, string>
    {
        ["tutorial_stage"] = stage,
        ["tutorial_id"] = "v3",
        ["duration"] = (GameTime.LocalNow - m_stageBegan).Seconds.ToString(CultureInfo.InvariantCulture),
    }, true);

    protected override void OnEnable()
    {
        DebugMenu.AddAction(this, "Complete tutorial", EnterNameSelection);
        // Not stored, so that the player's own choice is kept if the game is closed here.
        ZorthOptions.Override(CoPilot, false);
        ZorthOptions.Override(StickyThrottle, false);
        // The script waits until a shot would hit, which hardly ever happens without help.
        ZorthOptions.Override(AutoTarget, true);
        if (StaticData.GetConfigBoolOrDefault("COMBAT_TUTORIAL_SHOW_AUTOPILOT", false))
            m_animator.SetBool("Autopilot", true);
        ListenToPlayer();
        this.Listen(InstanceController.OnPlayerAdded, OnPlayerAdded);
        this.Listen(InstanceController.OnBoatAdded, OnBoatAdded);
        this.Listen(InstanceController.OnPlayerDeath, OnPlayerDeath);
        this.Listen(InstanceController.OnHealthChange, OnHit);
        this.Listen<HealthChange>(message =>
        {
            if (message.amount < 0 && m_animator.IsIn("ShootStationary"))
                m_animator.SetTrigger("Fire");
        });
    }

    private void ListenToPlayer()
    {
        this.Listen(Joystick.OnMove, () => m_animator.SetTrigger("ExitFollow"));
        this.Listen(TutorialMoveTarget.OnEnter, OnTargetReached);
        this.Listen(CameraTurningButton.OnTurn, () =>
        {
            if (m_animator.IsIn("EnterLook"))
                m_animator.SetTrigger("ExitLook");
        });
        this.Listen(FireButton.OnAim, () => m_aiming = true);
        this.Listen(FireButton.OnCancel, () => m_aiming = false);
        this.Listen(FireButton.OnFire, OnFire);
        this.Listen(SkillIcon.OnSelect, () =>
        {
            if (m_animator.IsIn("EnterDestroyMore"))
                m_animator.SetTrigger("ExitDestroyMore");
        });
        this.Listen(CoPilotButton.OnActivate, () =>
        {
            var ship = InstanceController.Instance?.CurrentPlayerBoat;
            ship?.AutoPilot?.SetPath([.. MapPlace.Nodes(m_autoPilotPath).Select(node => node.Place.ToPlane())]);
            // The player may have turned the camera anywhere. It must look ahead when the ship reaches the enemies.
            ship?.Get<SailCameraController>()?.ResetDirection();
            m_animator.SetTrigger("EngageAutopilot");
            if (m_advisesCoPilot)
                SetText("TUTORIAL_SEA_FIRE");
            m_advisesCoPilot = false;
        });
    }

    protected override void OnDisable()
    {
        DebugMenu.Remove(this);
        ZorthOptions.EndOverride(CoPilot);
        ZorthOptions.EndOverride(StickyThrottle);
        ZorthOptions.EndOverride(AutoTarget);
    }

    private void OnTargetReached()
    {
        switch (m_animator.State)
        {
            case "ExitFollow":
                m_animator.SetTrigger("EnterFollowDone");
                break;
            case "TakeTheLead":
                m_animator.SetTrigger("EnterLook");
                break;
            case "ExitEngageAutopilot":
                CoPilotButton.Instance?.SetEnabled(false);
                m_animator.SetTrigger("EnterLook");
                break;
        }
    }

    private void OnFire()
    {
        // Not while a key or finger holds the stick.
        if (GetInChildren<Joystick>(true) is { IsHeld: false } stick)
            stick.ResetPosition();
        if (m_animator.IsIn("HoldManualAiming"))
            m_animator.SetTrigger("Destroy");
    }

    /// <summary>Replaces a player's name by its text, since the server sends ids of texts as names here.</summary>
    private static void OnPlayerAdded(InstanceController.Player player) =>
        player.Name = Localization.Instance.Get(player.ID == PlayedMap.PlayerID ? "TUTORIAL_YOU" : player.Name);

    private void OnBoatAdded(Boat boat)
    {
        if (boat.Player.Team != PlayedMap.PlayerTeam && boat.HP != 0)
            m_enemiesLeft++;
    }

    /// <summary>Shows the text that one more hit is enough, if another hit like this one would sink the ship.</summary>
    private void OnHit(InstanceController.HealthChangeParams hit)
    {
        var usual = -hit.amount / (hit.crit ? 1.5f : 1);
        if (m_animator.IsIn("Destroy") && hit.boat.Player == m_prey?.Player && hit.boat.HP + hit.amount is var left and > 0 && left <= usual)
            SetText("TUTORIAL_SEA_ONCE_MORE");
    }

    private void OnPlayerDeath(InstanceController.DeathReason reason, InstanceController.Player player, InstanceController.Player? killer, uint? weapon)
    {
        m_animator.SetTrigger("EnterDestroyMore");
        if (player == m_prey?.Player && player.ActiveBoat is { } wreck)
            Visuals.Show("PowderBlast", wreck.Transform.Position, Vector3.UnitY);
        if (player.Team != PlayedMap.PlayerTeam && --m_enemiesLeft == 0)
            m_animator.SetTrigger("DestroyMoreDone");
    }

    protected override void OnUpdate()
    {
        if (!m_aimingReticle.IsAlive())
            m_aimingReticle = Scenes.FindOne<AimingReticle>();
        if (m_aimingReticle is { } reticle)
            m_animator.SetBool("ShootStationary", reticle.CanHit);
        m_animator.SetBool("HoldManualAiming", m_aiming);
        m_animator.SetBool("Reloading", Aiming.Instance?.GetSelectedSkill() is { Static.HasClip: true } skill
            && skill.ShotsRemaining() == skill.ClipSize() && skill.TotalCooldown() > MaxRemainingCooldown);
    }

    // The following methods are called by the script.

    public void SetText(string textId)
    {
        foreach (var narrator in m_narrators)
        {
            narrator.Object.Active = textId.Length > 0;
            narrator.SetText(textId);
        }
        if (textId.Length > 0 && m_speaker?.Player?.ActiveBoat is { } ship)
            AudioPlayerWrapper.PostEvent(m_horn, ship.Object);
    }

    /// <summary>Shows a text that advises to switch on the co-pilot, unless it steers already and a click would switch it off.</summary>
    public void OfferRobot(string textId)
    {
        if (InstanceController.Instance?.CurrentPlayerBoat?.AutoPilot is { CurrentMode: AutoPilot.Mode.CoPilot })
            return;
        SetText(textId);
        m_advisesCoPilot = textId == "TUTORIAL_SEA_ROBOT_FINDS";
    }

    /// <summary>Shows a text for a player who is out of reach: not while the ring is green, nor before it is known whether the last shot has hit.</summary>
    public void SetTextOutOfReach(string textId) => StartRoutine(WaitUntilOutOfReach(State, textId));

    private IEnumerator WaitUntilOutOfReach(string state, string textId)
    {
        // A shot has come down long before the gun is loaded again.
        while (m_animator.IsIn(state) && (m_aimingReticle is { CanHit: true } || Aiming.Instance?.GetSelectedSkill()?.TotalCooldown() > 0))
            yield return null;
        if (m_animator.IsIn(state))
            SetText(textId);
    }

    public void ShowReticle(bool show) => GetInChildren<AimingReticle>(true)?.Object.Active = show;

    public void BlockSkill(int index) => SetBlocked(index, true);

    public void UnblockSkill(int index) => SetBlocked(index, false);

    private void SetBlocked(int index, bool blocked)
    {
        if (m_skills?.Children.ElementAtOrDefault(index) is { } button)
            button.GetOrAdd<ControlGroup>().TakesPointers = !blocked;
    }

    public void StartAIPhase(AIPathFollower.AIState state)
    {
        foreach (var ship in m_bots.Where(ship => ship.Player != null))
            ship.SetPath(state);
    }

    /// <summary>Shows or hides the sign that marks the ship to sink.</summary>
    public void MarkPrey(bool mark)
    {
        if (!m_sign.IsAlive() && mark && PlayerIndicators.Instance is { } signs)
        {
            m_sign = Content.Load<SceneObject>(m_preySign)?.Copy(signs.Object).Require<PreySign>();
            m_sign?.Ship = m_prey;
        }
        m_sign?.Object.Active = mark;
    }

    /// <summary>Lets the fire button pulse to draw attention, or ends that.</summary>
    public void ShowTrigger(bool show)
    {
        if (FireButton.Instance is { } trigger)
            trigger.Object.GetOrAdd<SinScaler>().Enabled = show;
    }

    /// <summary>Plays a piece of music. The events of the battle don't change it.</summary>
    public void PlayMusic(string piece)
    {
        BeatPlayer.IgnoresBattleEvents = false;
        AudioPlayerWrapper.PostEvent(piece);
        BeatPlayer.IgnoresBattleEvents = true;
    }

    /// <summary>Lets fireworks rise at the map's nodes for rockets.</summary>
    public void Celebrate()
    {
        foreach (var node in MapPlace.Nodes("Rockets"))
            Visuals.Show("Rockets", node.Place, Vector3.UnitY);
    }

    /// <summary>Shows the ring or hint with a name and hides all others.</summary>
    public void ShowTarget(string name)
    {
        foreach (var target in m_targets)
            target.Active = target.Name == name;
    }

    /// <summary>Ends the battle. The player then chooses a name, or gets one automatically if the configuration says so.</summary>
    public void EnterNameSelection()
    {
        if (!StaticData.GetConfigBoolOrDefault("COMBAT_TUTORIAL_SKIP_NAME", false))
        {
            m_animator.SetTrigger("EnterInputName");
            return;
        }
        AccountController.SetName(PlayerName.Guess());
        PlayedMap.Exit();
    }

    /// <summary>Opens the dialog in which the player chooses a name.</summary>
    public void AskForName() => Doors.Open("name");

    /// <summary>Offers to skip the tutorial. The menu button and Escape open this.</summary>
    [Door("tutorial-menu")]
    private static void OfferToSkip()
    {
        var question = GenericConfirmationDialog.Create(skips =>
        {
            DialogManager.Instance?.PopDialog();
            if (skips)
                Instance?.EnterNameSelection();
            else
                Doors.Open("options");
        });
        question.SetTitle("MT_SKIP_LESSON");
        question.SetText("MI_SKIP_LESSON");
        question.SetYesButtonText("MB_SKIP");
        question.SetNoButtonText("OPTIONS_TITLE");
        question.Show();
    }
}
