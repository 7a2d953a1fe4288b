using System.Collections;
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Chats;

/// <summary>The view of one message. It is used again for others of its kind, so each Prepare sets all that the last one may have changed.</summary>
public abstract class ChatMessage : Behaviour
{
    private const int SecondsBetweenLooks = 60;

    [Bound] private Label m_time = null!;
    [Bound] private LayoutElement? m_timeRoom;
    private long m_timeStamp;

    /// <summary>The channel of the window that shows it.</summary>
    public GroupAddress? Group { get; set; }

    protected Label Time => m_time;

    protected override void OnEnable() => StartRoutine(KeepTime());

    private IEnumerator KeepTime()
    {
        while (true)
        {
            UpdateTime();
            yield return Wait.Seconds(SecondsBetweenLooks);
        }
    }

    protected void Prepare(long timestamp_utc)
    {
        m_timeStamp = timestamp_utc;
        UpdateTime();
    }

    /// <summary>Such as "18:05" on the player's own clock.</summary>
    public static string ToLocalTimeString(long utc) => GameTime.ToLocal(DateTimeOffset.FromUnixTimeSeconds(utc)).ToString("HH:mm", CultureInfo.InvariantCulture);

    /// <summary>The time of day, or from a day on how many days ago.</summary>
    public void UpdateTime()
    {
        var days = (int)((Account.Current.ServerTime - m_timeStamp) / 86400);
        m_time.SetText(() => days < 1 ? ToLocalTimeString(m_timeStamp) : TextLocalizer.Fill(Localization.Instance.Get(days == 1 ? "MI_CHAT_DAY_AGO" : "MI_CHAT_DAYS_AGO"), [days]));
        // Beside a long text the time keeps its room.
        m_timeRoom?.MinWidth = m_time.PreferredWidth;
    }
}
