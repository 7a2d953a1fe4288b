/*
 * Shows the remaining time and price of a member's training, and ends it on a click. Create fills
 * in the texts, the member and an optional handler before the caller shows the dialog; from then
 * on price, bar and time are read from CrewController every frame. OnTrainingCompleted closes it,
 * whether the training was paid for or simply ran out.
 */
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>Offers to end a training at once for pearls. Closes by itself when the training ends.</summary>
public sealed class TalentHurryDialog : Dialog
{
    [Bound] private TextLocalizer m_title = null!;
    [Bound] private TextLocalizer m_desc = null!;
    [Bound] private TextLocalizer m_buttonText = null!;
    [Bound] private PriceLabel m_price = null!;
    [Bound] private CrewIcon m_officer = null!;
    [Bound] private Gauge m_bar = null!;
    [Bound] private Label m_time = null!;
    private CrewRow m_crewRow = null!;
    private EventHandler? m_onHurryClicked;

    public static TalentHurryDialog Create(CrewRow crewRow, string? titleTextID = null, string? descTextID = null, string? buttonTextID = null, EventHandler? onHurryClicked = null)
    {
        var dialog = GetInstance<TalentHurryDialog>(DialogAssets.Require(nameof(TalentHurryDialog)));
        dialog.m_title.TextID = titleTextID ?? "MT_ALREADY_TRAINING";
        dialog.m_desc.TextID = descTextID ?? "MI_ALREADY_TRAINING";
        dialog.m_buttonText.TextID = buttonTextID ?? "MB_FINISH_NOW";
        (dialog.m_crewRow, dialog.m_onHurryClicked) = (crewRow, onHurryClicked);
        // The picture carries the level being trained for: a member at level 3 is shown with 4.
        if (CrewController.NextLevel(crewRow.ID) is { } level)
            dialog.m_officer.Prepare(level);
        return dialog;
    }

    protected override void OnEnable()
    {
        this.Listen(CrewController.OnTrainingCompleted, CloseIfDone);
        // The training may have ended between Create and this moment, and its event would then
        // have been missed. The check reads m_crewRow, so Create has to set it before the dialog
        // is enabled.
        CloseIfDone();
        ShowTime();
    }

    private void CloseIfDone()
    {
        if (!CrewController.IsTraining(m_crewRow.ID))
            Close();
    }

    protected override void OnUpdate() => ShowTime();

    private void ShowTime()
    {
        m_price.Prepare(CrewController.GetHurryPrice(), ResourceType.Type.HC, overrideColor: true, showZeroAsFree: true, showIconWhenZero: true);
        m_bar.Value = CrewController.TrainingProgress;
        m_time.SetText(() => StringUtils.DurationToString(CrewController.TrainingTimeRemaining(), 32, true));
    }

    /// <summary>
    /// A handler replaces the default action entirely. Without one, the dialog stays open after
    /// HurryTraining until the training completes, as the player may have to buy pearls first. If
    /// this member is no longer in training it only closes, so that nobody pays for another
    /// member's training.
    /// </summary>
    public void FinishClicked()
    {
        if (m_onHurryClicked != null)
            m_onHurryClicked();
        else if (CrewController.IsTraining(m_crewRow.ID))
            CrewController.HurryTraining();
        else
            Close();
    }
}
