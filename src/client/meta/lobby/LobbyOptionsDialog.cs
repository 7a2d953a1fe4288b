/*
 * Copies the lobby's rules into input fields and, for the host, writes valid changes back through
 * the lobby controller. The rules count times in frames while the fields hold seconds, so Seconds
 * converts on the way in and FramesOf on the way out. Prepare and the methods for changed or
 * finished input all end in Check, which decides whether the submit group is interactable. Submit
 * relies on that state as its proof that the values are valid. The dialog closes when the player
 * leaves or is removed, or when the lobby is disbanded.
 */
using System.Globalization;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Meta.Lobbies;

/// <summary>Shows the rules of a custom battle. The host can change them. Times are in seconds.</summary>
public sealed class LobbyOptionsDialog : Dialog
{
    private const int KillLimitMin = 1, KillLimitMax = 500;
    private const float TimeLimitMin = 10, TimeLimitMax = 900;
    private const float RespawnTimeMin = 0, RespawnTimeMax = 600;

    /// <summary>The effects that protect a ship after it has returned, with their duration in seconds.</summary>
    private static readonly (uint Effect, float Value)[] s_returnEffects = [(315, 10), (316, 10), (317, 10), (318, 0)];

    [Bound] private ControlGroup m_rootGroup = null!;
    [Bound] private ControlGroup m_respawnsGroup = null!;
    [Bound] private ControlGroup m_submitGroup = null!;
    [Bound] private Toggle m_respawns = null!;
    [Bound] private Toggle m_capture = null!;
    [Bound] private InputField m_killLimit = null!;
    [Bound] private InputField m_timeLimit = null!;
    [Bound] private InputField m_respawnTime = null!;
    [Bound] private SceneObject m_killLimitError = null!;
    [Bound] private SceneObject m_timeLimitError = null!;
    [Bound] private SceneObject m_respawnTimeError = null!;
    [Bound] private ToolTip m_killLimitToolTip = null!;
    [Bound] private ToolTip m_timeLimitToolTip = null!;
    [Bound] private ToolTip m_respawnTimeToolTip = null!;

    private static ArenaRules? Rules => LobbyController.Instance?.Lobby?.rules;

    public static LobbyOptionsDialog Create() => GetInstance<LobbyOptionsDialog>(DialogAssets.Require(nameof(LobbyOptionsDialog)));

    protected override void OnCreate()
    {
        m_killLimit.Filter = (_, _, typed) => char.IsAsciiDigit(typed) ? typed : '\0';
        // Several points can still be typed; a text such as 1.2.3 is refused later, when Number
        // fails to parse it.
        m_timeLimit.Filter = m_respawnTime.Filter = (_, _, typed) => char.IsAsciiDigit(typed) || typed == '.' ? typed : '\0';
        m_killLimitToolTip.SetArguments(KillLimitMin, KillLimitMax);
        m_timeLimitToolTip.SetArguments(TimeLimitMin, TimeLimitMax);
        m_respawnTimeToolTip.SetArguments(RespawnTimeMin, RespawnTimeMax);
    }

    protected override void OnEnable()
    {
        this.Listen(LobbyController.OnRulesChanged, Prepare);
        this.Listen(LobbyController.OnSelfLeave, Close);
        this.Listen(LobbyController.OnSelfRemove, Close);
        this.Listen(LobbyController.OnDisband, Close);
        Prepare();
    }

    /// <summary>
    /// Runs again on OnRulesChanged, so input that hasn't been submitted is replaced by the lobby's
    /// rules. Without rules the fields stay as they are.
    /// </summary>
    public void Prepare()
    {
        if (Rules is not { } rules)
            return;
        m_rootGroup.Interactable = LobbyController.Instance?.IsHost == true;
        (m_respawns.Value, m_capture.Value) = (rules.respawns, rules.capture);
        m_killLimit.Text = rules.kill_limit.ToString(CultureInfo.InvariantCulture);
        m_timeLimit.Text = Seconds(rules.time_limit);
        m_respawnTime.Text = Seconds(rules.respawn_timer);
        // Called here explicitly, because it refreshes the respawn group and the error marks of
        // both fields that depend on it.
        RespawnsChanged();
        EndTimeLimit();
    }

    private static string Seconds(uint frames) => ((float)frames / Frames.PerSecond).ToString(CultureInfo.InvariantCulture);

    public void RespawnsChanged()
    {
        m_respawnsGroup.Interactable = m_respawns.Value;
        EndKillLimit();
        EndRespawnTime();
    }

    public void CaptureChanged() => Check();

    /// <summary>
    /// Without respawns the limit isn't checked, so even an empty field passes. With them, a text
    /// that can't be parsed gives null, which matches no range and is invalid.
    /// </summary>
    private bool IsKillLimitValid => !m_respawns.Value || KillLimit is >= KillLimitMin and <= KillLimitMax;

    private bool IsTimeLimitValid => Number(m_timeLimit) is >= TimeLimitMin and <= TimeLimitMax;

    private bool IsRespawnTimeValid => !m_respawns.Value || Number(m_respawnTime) is >= RespawnTimeMin and <= RespawnTimeMax;

    public void EndKillLimit() => ShowError(m_killLimitError, IsKillLimitValid);

    public void EndTimeLimit() => ShowError(m_timeLimitError, IsTimeLimitValid);

    public void EndRespawnTime() => ShowError(m_respawnTimeError, IsRespawnTimeValid);

    private void ShowError(SceneObject error, bool isValid)
    {
        error.Active = !isValid;
        Check();
    }

    private uint? KillLimit => uint.TryParse(m_killLimit.Text, NumberStyles.None, CultureInfo.InvariantCulture, out var limit) ? limit : null;

    private static float? Number(InputField field) => float.TryParse(field.Text, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out var number) ? number : null;

    /// <summary>
    /// The cast drops fractions of a frame: at 30 frames a second, for example, 0.99 s would be
    /// 29.7 and become 29. Signs aren't parsed, so the number can't be negative.
    /// </summary>
    private static uint? FramesOf(InputField field) => Number(field) is { } seconds ? (uint)(seconds * Frames.PerSecond) : null;

    /// <summary>Enables the button if the player has changed something and all values are valid.</summary>
    public void Check()
    {
        // Times are compared in frames, the unit of the rules, so 10 and 10.0 are the same. An
        // empty time limit gives null and counts as changed, but then the validity check keeps the
        // button disabled. The kill limit and the respawn time matter only with respawns.
        var isChanged = Rules is { } rules && (m_respawns.Value != rules.respawns || m_capture.Value != rules.capture || FramesOf(m_timeLimit) != rules.time_limit
            || m_respawns.Value && (KillLimit != rules.kill_limit || FramesOf(m_respawnTime) != rules.respawn_timer));
        m_submitGroup.Interactable = IsKillLimitValid && IsTimeLimitValid && IsRespawnTimeValid && isChanged;
    }

    public void Submit()
    {
        // The host and the rules are read anew, since the lobby may have changed while the dialog
        // was open.
        if (LobbyController.Instance is not { IsHost: true } controller || Rules is not { } rules || !m_submitGroup.Interactable)
            return;
        (rules.respawns, rules.capture, rules.break_capture) = (m_respawns.Value, m_capture.Value, true);
        // Fields that aren't needed may be empty. Their rules keep the old value.
        rules.kill_limit = KillLimit ?? rules.kill_limit;
        rules.time_limit = FramesOf(m_timeLimit) ?? rules.time_limit;
        rules.respawn_timer = FramesOf(m_respawnTime) ?? rules.respawn_timer;
        rules.effects.AddRange(s_returnEffects.Select(effect => new ArenaRules.Effect { effect_id = effect.Effect, value = effect.Value }));
        controller.ChangeRules(rules);
        Close();
    }
}
