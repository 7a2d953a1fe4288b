using Zorth.Engine;

namespace Zorth.Client.Accounts;

/// <summary>Notices for later. A desktop game that has ended can't remind anybody, so they live as long as the program and are shown by it.</summary>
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

    /// <summary>Once a frame: shows what is due, where the player looks.</summary>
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
