using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Reminders;

/// <summary>Shows a reminder within the game, if its window has the focus or the desktop can't show notifications.</summary>
public sealed class ReminderPopup : NotificationPopup
{
    [Bound] private Label m_title = null!;
    [Bound] private Label m_text = null!;

    [Door("reminder")]
    public static void Show(NotificationCentre.Notice notice)
    {
        if (Make<ReminderPopup>("ReminderPopup") is not { } popup)
            return;
        popup.m_title.Text = notice.Title;
        popup.m_text.SetText(() => Localization.Instance.Get(notice.Text));
        popup.Enqueue();
    }
}
