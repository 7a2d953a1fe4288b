/*
 * Counts down to the time given in the server's message. Create fills the dialog and leaves
 * showing it to the caller; OnUpdate then compares that time with the server's clock and rewrites
 * the label only when the whole second changes.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Guilds;

/// <summary>Tells players who have changed their guild too often how long they must wait before they can join another one.</summary>
public sealed class GuildJoinThrottledDialog : Dialog
{
    [Bound] private TextLocalizer m_title = null!;
    [Bound] private TextLocalizer m_body = null!;
    [Bound] private TextLocalizer m_next = null!;
    [Bound] private Label m_time = null!;
    private DateTime m_nextAvailable;
    private int m_seconds = -1;

    public static GuildJoinThrottledDialog Create(GuildJoinThrottled msg)
    {
        var dialog = GetInstance<GuildJoinThrottledDialog>(DialogAssets.Require(nameof(GuildJoinThrottledDialog)));
        dialog.Prepare(msg);
        return dialog;
    }

    private void Prepare(GuildJoinThrottled msg)
    {
        foreach (var (label, id) in new[] { (m_title, msg.title_loc), (m_body, msg.body_loc), (m_next, msg.next_loc) })
        {
            // A blank id leaves the label with the text it has.
            if (!string.IsNullOrWhiteSpace(id))
                label.TextID = id;
        }
        m_nextAvailable = DateUtil.UnixTimeToDateTime(msg.next_available);
        // The remaining time is never below 0, so -1 makes the following OnUpdate fill the label
        // even if 0 seconds are left.
        m_seconds = -1;
        OnUpdate();
    }

    protected override void OnUpdate()
    {
        // Fractions are cut off: 59.9 seconds left give 59, and a time that has passed gives 0.
        var remaining = (int)Math.Max(0, (m_nextAvailable - Account.Current.ServerNow.UtcDateTime).TotalSeconds);
        if (remaining == m_seconds)
            return;
        m_seconds = remaining;
        m_time.SetText(() => StringUtils.DurationToString(remaining, (int)m_time.Size, true));
    }

    public void OkClicked() => Close();
}
