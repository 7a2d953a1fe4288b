/*
 * Shows one past battle in two steps: Create stores its ID and requests the details, and
 * OnBattleInfo fills the tables when the matching answer arrives. Until then only the spinner is
 * visible. Playing the recording goes through BattleLogController, which reports a failure back by
 * an event.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Meta.Results;

/// <summary>Shows the results of a past battle, with a button that plays its recording.</summary>
public sealed class BattleInfoDialog : Dialog
{
    [Bound] private ArenaTeamResults m_arenaTeamResults = null!;
    [Bound] private SceneObject m_loadingSpinner = null!;
    [Bound] private ControlGroup m_replayButton = null!;
    [Bound] private SceneObject m_shareButtons = null!;
    private ulong m_id;
    private uint? m_rulesFlags;
    /// <summary>
    /// Null while the answer is awaited, which makes both share methods do nothing.
    /// </summary>
    private BattleInfo? m_battleInfo;

    public static BattleInfoDialog Create(ulong id, uint? rulesFlags)
    {
        var dialog = GetInstance<BattleInfoDialog>(DialogAssets.Require(nameof(BattleInfoDialog)));
        dialog.Prepare(id, rulesFlags);
        return dialog;
    }

    private void Prepare(ulong id, uint? rulesFlags)
    {
        (m_id, m_rulesFlags, m_battleInfo) = (id, rulesFlags, null);
        // Hidden until the server has sent the battle.
        m_arenaTeamResults.Object.Active = m_replayButton.Object.Active = m_shareButtons.Active = false;
        m_loadingSpinner.Active = true;
        // WatchReplay turns the button off, so it has to be turned on again for a newly prepared
        // battle.
        UIUtils.SetInteractable(m_replayButton, true);
        BattleLogController.AskForInfo(id);
    }

    protected override void OnCreate()
    {
        this.Listen(BattleLogController.OnInfo, OnBattleInfo);
        this.Listen(BattleLogController.OnReplayFailed, OnWatchReplayFailed);
    }

    private void OnBattleInfo(BattleInfo info)
    {
        // The event is static and carries details of any requested battle, so an answer for
        // another ID, such as one asked for earlier, must be ignored.
        if (info.battle_id != m_id)
            return;
        m_battleInfo = info;
        m_loadingSpinner.Active = false;
        m_arenaTeamResults.Object.Active = m_shareButtons.Active = true;
        m_arenaTeamResults.Prepare(info, m_rulesFlags);
        // The privilege shows the button regardless of the server's flag. Otherwise the flag must
        // be both present and true.
        m_replayButton.Object.Active = Account.Current.HasPrivilege(Privilege.Flags.REPLAY) || info is { replay_availableSpecified: true, replay_available: true };
    }

    public void WatchReplay()
    {
        BattleLogController.WatchReplay(m_id);
        // Blocks a second request while the first is pending.
        UIUtils.SetInteractable(m_replayButton, false);
        m_loadingSpinner.Active = true;
    }

    private void OnWatchReplayFailed()
    {
        m_loadingSpinner.Active = false;
        // The button goes away after a failure, until a battle's details arrive again.
        m_replayButton.Object.Active = false;
    }

    public void ShareToSocialMedia()
    {
        if (m_battleInfo != null)
            ShareResults.Share(m_battleInfo);
    }

    public void ShareReplay()
    {
        if (m_battleInfo is { } battle)
            ShareReplayDialog.Create(m_arenaTeamResults, battle.map_id).Show();
    }
}
