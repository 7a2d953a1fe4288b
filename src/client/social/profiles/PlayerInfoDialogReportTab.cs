/*
 * Collects a reason and a description, asks for confirmation and sends the report through
 * SocialController. Prepare sets whom the report concerns and clears the form; the first enabling
 * builds one toggle for each reason. The submit button follows the toggles, and SubmitReport turns
 * the chosen toggle's position back into a reason. Only the confirmation dialog's OK handler sends
 * anything.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Profiles;

/// <summary>The profile's page for reporting a player's bad behaviour.</summary>
public sealed class PlayerInfoDialogReportTab : DialogTab
{
    /// <summary>
    /// The order matters: m_toggles is built in parallel, so the toggle at index 3 means CHEATING.
    /// </summary>
    private static readonly ReportUser.Reason[] s_reasons =
        [ReportUser.Reason.FLOATING, ReportUser.Reason.CHAT_BEHAVIOR, ReportUser.Reason.HARASSMENT, ReportUser.Reason.CHEATING, ReportUser.Reason.OTHER];

    [Bound] private SceneObject m_toggleGroup = null!;
    [Bound] private SceneObject m_reason = null!;
    [Bound] private InputField m_description = null!;
    [Bound] private ControlGroup m_submitButton = null!;
    /// <summary>
    /// Ids reported through this tab object; Report sends nothing for an id that is already in
    /// here.
    /// </summary>
    private readonly HashSet<uint> m_reportedPlayers = [];
    private readonly List<Toggle> m_toggles = [];
    private uint m_userID;
    private string m_userName = "";
    private ReportContext? m_context;

    public void Prepare(uint userID, string userName, ReportContext? context)
    {
        (m_userID, m_userName, m_context) = (userID, userName, context);
        // This also works before the first enabling, when there are no toggles yet to clear.
        Reset();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        m_description.Limit = StaticData.GetConfigInt("CHAT_PUBLIC_MAXLEN");
        // The rows are built once and kept; building them again would duplicate them and break the
        // match with s_reasons.
        if (m_toggles.Count > 0)
            return;
        m_reason.Active = false;
        foreach (var reason in s_reasons)
        {
            var row = m_reason.Copy(m_toggleGroup, reason.ToString());
            row.GetInChildren<TextLocalizer>(true)!.TextID = TextOf(reason);
            row.Active = true;
            m_toggles.Add(row.Require<Toggle>());
        }
    }

    /// <summary>
    /// Builds the text's key from the enum name, such as MT_REASON_CHEATING, so a new reason needs
    /// a text under its key.
    /// </summary>
    private static string TextOf(ReportUser.Reason reason) => "MT_REASON_" + reason;

    public void Reset()
    {
        foreach (var toggle in m_toggles)
            toggle.Value = false;
        UIUtils.SetInteractable(m_submitButton, false);
        m_description.Text = "";
    }

    public void OnToggleSelected() => UIUtils.SetInteractable(m_submitButton, m_toggles.Exists(toggle => toggle.Value));

    public void SubmitReport()
    {
        var chosen = m_toggles.FindIndex(toggle => toggle.Value);
        // FindIndex gives -1 when no toggle is on, which would be an invalid index into s_reasons.
        if (chosen < 0)
            return;
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_REPORT_PLAYER");
        dialog.SetText("MI_CONFIRM_REPORT_PLAYER", m_userName, new LocalizedText(TextOf(s_reasons[chosen])));
        dialog.SetButtonText("MB_YES");
        dialog.SetOk(() =>
        {
            // Must run before Reset, which empties the description that the report reads.
            Report(s_reasons[chosen]);
            dialog.Close();
            Reset();
            var thanks = ConfirmationDialog.Create();
            thanks.SetTitle("MT_REPORT_SENT");
            thanks.SetText("MI_REPORT_SENT");
            thanks.SetButtonText("MB_OK");
            thanks.SetOk(thanks.Close);
            thanks.Show();
        });
        dialog.Show();
    }

    private void Report(ReportUser.Reason reason)
    {
        if (!m_reportedPlayers.Add(m_userID))
            return;
        // Used only when Prepare was given no context: the arena map counts as after a battle, any
        // other map as the hub.
        var where = Account.Current.Map == Data.MapType.Type.ARENA ? ReportUser.Context.POST_BATTLE : ReportUser.Context.HUB;
        var report = new ReportUser { user_id = m_userID, reason = reason, description = m_description.Text, context = (uint)(m_context?.Type ?? where) };
        // The id is set only along with a given context; the fallback has none.
        if (m_context is { } context)
            report.context_id = context.ID;
        SocialController.Report(report);
    }
}
