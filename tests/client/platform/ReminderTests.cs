/*
 * Checks reminders from the queue to the screen: LocalNotifications collects and schedules them,
 * NotificationCentre holds what is waiting and hands out what is due, and Device.Notifier or a
 * popup shows it. All of these are static, so the constructor empties them and Dispose cancels
 * what is left and puts the notifier back. The loop supplies the time that makes a reminder due.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Meta.Reminders;
using Zorth.Engine;

namespace Zorth.Client.Tests;

public sealed class ReminderTests : IDisposable
{
    private readonly HeadlessLoop m_loop = new();
    /// <summary>
    /// Taken before the test's body runs, which may replace the notifier.
    /// </summary>
    private readonly Action<string, string, Action> m_notifier = Device.Notifier;

    public ReminderTests()
    {
        Preferences.Open(null);
        LocalNotifications.ClearAll();
        LocalNotifications.CreateChannel();
    }

    public void Dispose()
    {
        LocalNotifications.CancelAll();
        Device.Notifier = m_notifier;
        m_loop.Dispose();
    }

    [Fact]
    public void RemindersAreScheduledOnceAndAllCancelledOnReturn()
    {
        var now = GameTime.LocalNow.DateTime;
        LocalNotifications.Enqueue("soon", now.AddMinutes(5));
        LocalNotifications.Enqueue("past", now.AddMinutes(-5));
        LocalNotifications.Enqueue("never", null);
        LocalNotifications.ScheduleAll();
        LocalNotifications.ScheduleAll();
        // "soon" is 1. The past one and the one without a time use up 2 and 3 but don't wait, and
        // 4 to 8 are added by ScheduleAll itself. The second call adds no doubles.
        Assert.Equal([1, 4, 5, 6, 7, 8], NotificationCentre.Waiting.Select(n => n.Id).Order());
        // Number 6 comes 14 days later in the hour of 19, with the minute and second of now.
        Assert.Equal(new DateTime(now.Year, now.Month, now.Day, 19, now.Minute, now.Second).AddDays(14), NotificationCentre.Waiting.Single(n => n.Id == 6).FireTime);
        Assert.Equal(8, ZorthPrefs.GetInt("NOTIFICATION_COUNT"));

        LocalNotifications.CancelAll();
        Assert.Empty(NotificationCentre.Waiting);
        // Cancelling also removes the stored entries, not just the waiting notices.
        Assert.Equal((0, false), (ZorthPrefs.GetInt("NOTIFICATION_COUNT"), ZorthPrefs.HasKey("NOTIFICATION_5")));

        // Who logs in next has reminders of their own.
        Account.Begin();
        LocalNotifications.ScheduleAll();
        Assert.DoesNotContain(NotificationCentre.Waiting, notice => notice.Text == "soon");
    }

    /// <summary>In a battle the picture would stand still for it.</summary>
    [Fact]
    public void WhoLooksAtAnotherWindowWaitsForNoDisk()
    {
        var folder = Directory.CreateTempSubdirectory("gullwake-reminders").FullName;
        Preferences.Open(folder);
        LocalNotifications.ScheduleAll();
        LocalNotifications.CancelAll();
        // Scheduling and cancelling both change preferences, yet no file has appeared in the
        // folder.
        Assert.Empty(Directory.GetFiles(folder));
        // The preferences have to let go of the folder before it is deleted.
        Preferences.Open(null);
        Directory.Delete(folder, true);
    }

    /// <summary>Who looks elsewhere is told by the desktop; where that can't, and for who is here, the window tells.</summary>
    [Theory]
    [InlineData(false, true, 1, false)]
    [InlineData(false, false, 1, true)]
    [InlineData(true, true, 0, true)]
    public void ADueReminderIsShownWhereThePlayerLooks(bool focused, bool hasDesktop, int told, bool inWindow)
    {
        var notices = new List<string>();
        Device.IsFocused = focused;
        Device.Notifier = (_, text, failed) =>
        {
            notices.Add(text);
            // Calling failed says that the desktop couldn't show the text, and the popup takes
            // over: the second row expects one call and a popup.
            if (!hasDesktop)
                failed();
        };
        LocalNotifications.ScheduleLocalNotification(10, "Nell has reached level 4.", GameTime.LocalNow.DateTime.AddSeconds(10));
        NotificationCentre.Step();
        // The reminder is due in ten seconds, so this first step must not tell it.
        Assert.Empty(notices);
        m_loop.Run(11);
        NotificationCentre.Step();
        m_loop.Step();
        // Put back before the assertions, so that a failing one doesn't leave the device unfocused
        // for later tests.
        Device.IsFocused = true;
        Assert.Equal(told, notices.Count);
        Assert.Equal(inWindow, Scenes.FindOne<ReminderPopup>() != null);
    }
}
