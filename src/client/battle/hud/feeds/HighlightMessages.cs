using Zorth.Client.Battle.Combat;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows the medals that the player wins in a battle, one after the other.</summary>
public sealed class HighlightMessages : Behaviour
{
    [Bound] private SceneObject m_highlightMessage = null!;
    private readonly List<HighlightMessage> m_messages = [];

    protected override void OnEnable() => this.Listen<AchievementProgress>(OnAchievementProgress);

    /// <summary>The medal of an achievement: the achievement itself, or the one that it shows for progress. Null if there is none.</summary>
    public static AchievementRow? FindMedal(uint achievement)
    {
        static AchievementRow? Find(long? id) => id == null ? null : StaticData.Achievements.Data.Find(row => row.ID == id);
        var row = Find(achievement);
        return row == null || IsMedal(row) ? row : Find(row.Highlight);
    }

    private static bool IsMedal(AchievementRow row) => (int)row.Group is HighlightMessage.Medal or HighlightMessage.Record;

    private void OnAchievementProgress(AchievementProgress message)
    {
        if (message.user_idSpecified && ObserverCameraController.Current?.Boat?.Player is { } watched && watched.ID != message.user_id)
            return;
        if (!ZorthOptions.GetBool("controls.show_highlights") || FindMedal(message.achievement_id) is not { } row)
            return;
        var made = m_highlightMessage.CopyDetached(row.IDText);
        made.Active = false;
        made.SetParent(Object);
        var banner = made.Require<HighlightMessage>();
        banner.Init(row, this);
        m_messages.Add(banner);
        if (m_messages.Count == 1)
            made.Active = true;
    }

    public void ShowNext(HighlightMessage message)
    {
        foreach (var waiting in m_messages)
        {
            // Later banners are drawn behind earlier ones.
            waiting.Object.MoveFirst();
            if (waiting.Object.Active)
                continue;
            waiting.Object.Active = true;
            break;
        }
        m_messages.Remove(message);
    }

    public void Remove(HighlightMessage message) => message.Object.Destroy();
}
