using System.Globalization;
using Zorth.Engine;

namespace Zorth.Client.Accounts;

/// <summary>
/// Schedules notifications for the time when the player is away. Their ids are stored as preferences, so that they can be cancelled when the player
/// returns. The preferences aren't saved at once, since that could disturb a battle; that happens when the program ends.
/// </summary>
public static class LocalNotifications
{
    private const string AndroidChannelId = "gw_notif_channel";
    private const string NotificationMaxId = "NOTIFICATION_COUNT";
    private const string PlayerPrefsNotificationIdPrefix = "NOTIFICATION_";
    private const int ReminderHour = 19;

    private static readonly int[] s_reminderDays = [3, 7, 14, 21, 30];

    private sealed class State
    {
        public readonly List<(string Message, DateTime? FireDate)> Queue = [];
    }

    /// <summary>Raised before notifications are scheduled: each feature then calls <see cref="Enqueue"/> for its own.</summary>
    public static readonly ZorthEvent OnGather = new();

    private static State My => Account.Current.Get<State>();

    public static void CreateChannel() => NotificationCentre.RegisterChannel(AndroidChannelId);

    public static void Enqueue(string message, DateTime? fireDate) => My.Queue.Add((message, fireDate));

    /// <summary>The text of a notification, in which "{0}" becomes the player's name.</summary>
    public static string TextFor(string id) => Localization.Instance.Get(id)!.Replace("{0}", string.IsNullOrEmpty(PlayerName.Name) ? "Captain" : PlayerName.Name);

    public static void ClearAll() => My.Queue.Clear();

    /// <summary>Collects the notifications of all features again. To be called in the harbour, since only there all features are loaded.</summary>
    public static void Renew()
    {
        ClearAll();
        OnGather.Invoke();
    }

    public static string GetNotificationKey(int id) => PlayerPrefsNotificationIdPrefix + id.ToString(CultureInfo.InvariantCulture);

    /// <summary>Schedules the features' notifications, and some for players who stay away for days.</summary>
    public static void ScheduleAll()
    {
        if (Account.Current is { IsInHarbour: true, IsMapShown: true })
            Renew();
        var id = 0;
        foreach (var (message, fireDate) in My.Queue)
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
        var maxId = ZorthPrefs.GetInt(NotificationMaxId);
        for (var id = 0; id <= maxId; id++)
        {
            if (!ZorthPrefs.HasKey(GetNotificationKey(id)))
                continue;
            NotificationCentre.Cancel(id);
            ZorthPrefs.DeleteKey(GetNotificationKey(id));
        }
        ZorthPrefs.SetInt(NotificationMaxId, 0);
    }
}
