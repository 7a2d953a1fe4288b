/*
 * Presents a newly reached level on two pages that share one CaptainJourneyView. ShowNew removes
 * an open dialog of this kind, then creates and prepares one and queues it. NextClicked first
 * moves the view on to the next level and swaps the texts, and on the second page closes the
 * dialog. Captain.CelebratedLevel is shared with other code, so that a level gets its fanfare
 * once.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Crews;

/// <summary>Congratulates the player on a new level and shows its rewards. A second page shows those of the next level.</summary>
public sealed class CaptainLevelUpDialog : Dialog
{
    [Bound] private Label m_level = null!;
    [Bound] private CaptainIcon m_captainIcon = null!;
    [Bound] private TextLocalizer m_levelUpText = null!;
    [Bound] private TextLocalizer m_nextLevelText = null!;
    [Bound] private CaptainJourneyView m_captainJourneyView = null!;
    private bool m_atSecondPage;

    public static CaptainLevelUpDialog Create()
    {
        var dialog = GetInstance<CaptainLevelUpDialog>(DialogAssets.Require(nameof(CaptainLevelUpDialog)));
        dialog.Prepare();
        return dialog;
    }

    /// <summary>Opens the dialog. It replaces an earlier one that is still open.</summary>
    public static void ShowNew()
    {
        // Without a living dialog manager, the level-up passes without a dialog.
        if (!DialogManager.Instance.IsAlive())
            return;
        DialogManager.Instance.FindDialog(dialog => dialog is CaptainLevelUpDialog)?.Pop();
        Create().ShowInTurn();
    }

    private void Prepare()
    {
        m_level.Text = Captain.Level.ToString(System.Globalization.CultureInfo.InvariantCulture);
        m_levelUpText.SetArguments(Captain.Level);
        m_nextLevelText.SetArguments(Captain.Level + 1);
        // Page one starts with only its own text visible; NextClicked swaps the two opacities.
        m_levelUpText.Text.FadeOpacity(1, 0);
        m_nextLevelText.Text.FadeOpacity(0, 0);
        m_atSecondPage = false;
        m_captainJourneyView.UpdateLevels();
    }

    /// <summary>Plays the fanfare, unless the results of the battle did.</summary>
    public override void Begin()
    {
        // With 7 celebrated and level 8 reached, the fanfare plays and 8 is stored; a further
        // dialog at level 8 stays silent.
        if (Captain.CelebratedLevel >= Captain.Level)
            return;
        Captain.CelebratedLevel = Captain.Level;
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.CrewLevelupEvent);
    }

    protected override void OnEnable() => m_captainIcon.Prepare(Captain.Badge, true);

    public override void Popped()
    {
        base.Popped();
        m_captainIcon.FreeImageIfNeeded();
    }

    public void NextClicked()
    {
        // At the highest level there are no next rewards to show, so the first click already
        // closes.
        if (m_atSecondPage || CrewController.IsCaptainMaxLevel(Captain.Level))
        {
            Close();
            return;
        }
        Presses.Renew(Object);
        m_captainJourneyView.ScrollToNextLevel();
        m_atSecondPage = true;
        m_levelUpText.Text.FadeOpacity(0, 0.25f);
        m_nextLevelText.Text.FadeOpacity(1, 0.25f);
    }
}
