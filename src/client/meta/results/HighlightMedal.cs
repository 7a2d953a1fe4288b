/*
 * Fills a medal's picture, name, tooltip and count from its achievement row. Prepare does it all
 * in one call.
 */
using System.Globalization;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Results;

/// <summary>A medal that the player has earned in the battle just over.</summary>
public sealed class HighlightMedal : Behaviour
{
    [Bound] private Image m_medal = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private SceneObject m_countBubble = null!;
    [Bound] private Label m_count = null!;

    public void Prepare(AchievementRow row, uint count, bool isNamed)
    {
        m_medal.Sprite = SceneAssets.Get<Sprite>(row.Icon);
        m_name.TextID = row.Name;
        if (!isNamed)
        {
            m_name.Object.Active = false;
            // Without its name the medal needs less room, so the width shrinks to the picture's
            // plus 18: a picture 60 wide gives 78. The height stays.
            Object.Rect.SizeDelta = Object.Rect.SizeDelta with { X = m_medal.Rect.Width + 18 };
        }
        if (TryGet<ToolTip>(out var tip))
        {
            tip.TextID = row.Description;
            tip.SetArguments(count);
        }
        // The bubble appears from the second medal on; a single one is shown without a number.
        m_countBubble.Active = count >= 2;
        m_count.Text = string.Create(CultureInfo.InvariantCulture, $"×{count}");
    }
}
