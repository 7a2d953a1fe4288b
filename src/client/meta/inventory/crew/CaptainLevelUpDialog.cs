/*
 * Shows two pages in one dialog, both filled by ShowLevel. Create fills it for the captain's
 * current level, and NextClicked fills it again for the level above or closes it. ShowNew removes
 * an open dialog before it shows another, so the two don't pile up.
 */
using Zorth.Engine;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>Congratulates on a captain level with what it brings; the second page shows what the next one will.</summary>
public sealed class CaptainLevelUpDialog : Dialog
{
    [Bound] private Label m_level = null!;
    [Bound] private Image m_captainIcon = null!;
    [Bound] private TextLocalizer m_levelUpText = null!;
    [Bound] private TextLocalizer m_nextLevelText = null!;
    [Bound] private CaptainLevelUpRewards m_rewards = null!;
    private bool m_atSecondPage;

    public static CaptainLevelUpDialog Create()
    {
        var dialog = GetInstance<CaptainLevelUpDialog>(DialogAssets.Require(nameof(CaptainLevelUpDialog)));
        dialog.ShowLevel(Captain.Level, false);
        return dialog;
    }

    /// <summary>Takes the place of an earlier one that is still open.</summary>
    public static void ShowNew()
    {
        if (!DialogManager.Instance.IsAlive())
            return;
        if (DialogManager.Instance.FindDialog(dialog => dialog is CaptainLevelUpDialog) is { } earlier)
            DialogManager.Instance.RemoveDialog(earlier.Object);
        Create().Show();
    }

    private void ShowLevel(uint level, bool isNext)
    {
        m_atSecondPage = isNext;
        m_level.Text = level.ToString();
        m_levelUpText.Object.Active = !isNext;
        m_nextLevelText.Object.Active = isNext;
        (isNext ? m_nextLevelText : m_levelUpText).SetArguments(level);
        // Single throws unless exactly one row has this level, so callers must pass a level that
        // the table contains.
        var row = StaticData.Captain.Single(row => row.LevelID == level);
        m_captainIcon.Sprite = SceneAssets.GetOrDefault<Sprite>(row.HeroIcon);
        m_rewards.Prepare(row);
    }

    public void NextClicked()
    {
        // The check for the highest level must come before the call with Captain.Level + 1,
        // because ShowLevel needs a row for that level.
        if (m_atSecondPage || CrewController.IsCaptainMaxLevel(Captain.Level))
            Close();
        else
            ShowLevel(Captain.Level + 1, true);
    }
}
