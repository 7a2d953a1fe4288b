using System.Collections;
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Chats;

/// <summary>Base of the views that show a chat message. A view is reused for other messages of its kind, so Prepare must set everything that an earlier call may have changed.</summary>
public abstract class ChatMessage : Behaviour
{
    private const int UpdateInterval = 60;

    [Bound] private Label m_time = null!;
    [Bound] private LayoutElement? m_timeRoom;
    private long m_timeStamp;

    /// <summary>The channel of the window that shows the message.</summary>
    public GroupAddress? Group { get; set; }

    protected Label Time => m_time;

    protected override void OnEnable() => StartRoutine(UpdateTimeRegularly());

    private IEnumerator UpdateTimeRegularly()
    {
        while (true)
        {
            UpdateTime();
            yield return Wait.Seconds(UpdateInterval);
        }
    }

    protected void Prepare(long timestamp_utc)
    {
        m_timeStamp = timestamp_utc;
        UpdateTime();
    }

    /// <summary>A time in unix seconds as local time, such as "18:05".</summary>
    public static string ToLocalTimeString(long utc) => GameTime.ToLocal(DateTimeOffset.FromUnixTimeSeconds(utc)).ToString("HH:mm", CultureInfo.InvariantCulture);

    /// <summary>Shows the message's time of day, or how many days ago it was.</summary>
    public void UpdateTime()
    {
        var days = (int)((Account.Current.ServerTime - m_timeStamp) / 86400);
        m_time.SetText(() => days < 1 ? ToLocalTimeString(m_timeStamp) : TextLocalizer.Fill(Localization.Instance.Get(days == 1 ? "MI_CHAT_DAY_AGO" : "MI_CHAT_DAYS_AGO"), [days]));
        // So that a long text leaves enough space for the time.
        m_timeRoom?.MinWidth = m_time.PreferredWidth;
    }
}
