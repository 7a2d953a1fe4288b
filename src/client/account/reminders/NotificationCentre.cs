using Zorth.Engine;

namespace Zorth.Client.Accounts;

/// <summary>Shows notifications at their time. On a desktop only a running program can do that, so they are lost when the game ends.</summary>
public static class NotificationCentre
{
    public sealed record Notice(int Id, string Title, string Text, DateTime FireTime, string Channel);

    private static readonly Dictionary<int, Notice> s_waiting = [];
    private static readonly HashSet<string> s_channels = [];

    public static IReadOnlyCollection<Notice> Waiting => s_waiting.Values;

    public static void RegisterChannel(string id) => s_channels.Add(id);

    public static void Send(Notice notice)
    {
        if (s_channels.Contains(notice.Channel))
            s_waiting[notice.Id] = notice;
    }

    public static void Cancel(int id) => s_waiting.Remove(id);

    /// <summary>Called once a frame: shows the notifications that are due, in the game if its window has the focus, else on the desktop.</summary>
    public static void Step()
    {
        if (s_waiting.Count == 0)
            return;
        foreach (var notice in s_waiting.Values.Where(n => n.FireTime <= GameTime.LocalNow.DateTime).OrderBy(n => n.FireTime).ToList())
        {
            s_waiting.Remove(notice.Id);
            if (Device.IsFocused)
                Doors.Open("reminder", notice);
            else
                Device.Notifier(notice.Title, notice.Text, () => Doors.Open("reminder", notice));
        }
    }
}
