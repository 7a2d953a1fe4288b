using System.Globalization;
using Zorth.Engine;

namespace Zorth.Client.Accounts;

/// <summary>
/// Reminders for the time when the player is away. The ids are remembered, so that the next return cancels exactly what was scheduled. Nothing is
/// written to the disk for that: who looks at another window may be in a battle, and the program's end saves all.
/// </summary>
public static class LocalNotifications
{
    private const string AndroidChannelId = "gw_notif_channel";
    private const string NotificationMaxId = "NOTIFICATION_COUNT";
    private const string PlayerPrefsNotificationIdPrefix = "NOTIFICATION_";
    private const int ReminderHour = 19;

    private static readonly int[] s_reminderDays = [3, 7, 14, 21, 30];
    private static readonly List<(string Message, DateTime? FireDate)> s_localNotifQueue = [];

    /// <summary>Raised when reminders are gathered: each feature enqueues what it knows to come while the player is away.</summary>
    public static readonly ZorthEvent OnGather = new();

    public static void CreateChannel() => NotificationCentre.RegisterChannel(AndroidChannelId);

    public static void Enqueue(string message, DateTime? fireDate) => s_localNotifQueue.Add((message, fireDate));

    /// <summary>A reminder's text, which may address the captain by name.</summary>
    public static string TextFor(string id) => Localization.Instance.Get(id)!.Replace("{0}", string.IsNullOrEmpty(PlayerName.Name) ? "Captain" : PlayerName.Name);

    public static void ClearAll() => s_localNotifQueue.Clear();

    /// <summary>Gathers them anew. Only the harbour knows them all.</summary>
    public static void Renew()
    {
        ClearAll();
        OnGather.Invoke();
    }

    public static string GetNotificationKey(int id) => PlayerPrefsNotificationIdPrefix + id.ToString(CultureInfo.InvariantCulture);

    public static void ScheduleAll()
    {
        if (Account.Current is { IsInHarbour: true, IsMapShown: true })
            Renew();
        var id = 0;
        foreach (var (message, fireDate) in s_localNotifQueue)
            ScheduleLocalNotification(++id, message, fireDate);
        var now = GameTime.LocalNow.DateTime;
        foreach (var days in s_reminderDays)
        {
            var text = TextFor(string.Create(CultureInfo.InvariantCulture, $"LOCAL_NOTIFICATION_ACTIVATION_D{days}"));
            ScheduleLocalNotification(++id, text, now.Date.AddDays(days).AddHours(ReminderHour).AddMinutes(now.Minute).AddSeconds(now.Second));
        }
    }

    public static void ScheduleLocalNotification(int androidId, string message, DateTime? fireDate)
    {
        if (fireDate is not { } time || time < GameTime.LocalNow.DateTime)
            return;
        NotificationCentre.Send(new NotificationCentre.Notice(androidId, Localization.Instance.Get("CREDITS_NAME")!, message, time, AndroidChannelId));
        ZorthPrefs.SetInt(GetNotificationKey(androidId), androidId);
        ZorthPrefs.SetInt(NotificationMaxId, Math.Max(ZorthPrefs.GetInt(NotificationMaxId), androidId));
        Log.Info($"SendNotification, id:{androidId}, delay:{time:s}");
    }

    public static void CancelAll()
    {
        Log.Info("LocalNotifications: CancelAll()");
        var most = ZorthPrefs.GetInt(NotificationMaxId);
        for (var id = 0; id <= most; id++)
        {
            if (!ZorthPrefs.HasKey(GetNotificationKey(id)))
                continue;
            NotificationCentre.Cancel(id);
            ZorthPrefs.DeleteKey(GetNotificationKey(id));
        }
        ZorthPrefs.SetInt(NotificationMaxId, 0);
    }
}
