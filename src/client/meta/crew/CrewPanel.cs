using Zorth.Data;
using Zorth.Engine;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>The chosen officer with the next training.</summary>
public sealed class CrewPanel : Behaviour
{
    private const int UnitSize = 26;

    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_description = null!;
    [Bound] private Image m_picture = null!;
    [Bound] private SceneObject m_captainXPGroup = null!;
    [Bound] private Label m_captainXP = null!;
    [Bound] private TextLocalizer m_status = null!;
    [Bound] private ControlGroup m_train = null!;
    [Bound] private TextLocalizer m_trainTime = null!;
    [Bound] private PriceLabel m_trainPrice = null!;
    [Bound] private SceneObject m_hurry = null!;
    [Bound] private PriceLabel m_hurryPrice = null!;
    [Bound] private SceneObject m_progress = null!;
    [Bound] private Gauge m_bar = null!;
    [Bound] private Label m_time = null!;
    [Bound] private SceneObject m_quickTrain = null!;
    [Bound] private TextLocalizer m_quickSteps = null!;
    [Bound] private PriceLabel m_quickPrice = null!;
    private CrewRow? m_row;
    private CrewLevelRow? m_nextLevel;

    private int QuickSteps => m_row == null ? 0 : CrewController.MaxQuickTrainSteps(m_row.ID);

    protected override void OnEnable()
    {
        this.Listen(Account.Current.OnPremiumChanged, Refresh);
        StartRoutine(Count());
    }

    private System.Collections.IEnumerator Count()
    {
        while (true)
        {
            yield return Wait.Seconds(1);
            UpdateDuration();
        }
    }

    public void Prepare(CrewRow row)
    {
        m_row = row;
        Refresh();
    }

    public void Refresh()
    {
        if (m_row is not { } row || CrewController.Crew == null)
            return;
        m_name.SetTextAndArguments(row.Name);
        m_description.SetTextAndArguments(row.Description);
        m_picture.Sprite = SceneAssets.GetOrDefault<Sprite>(row.Icon);
        m_nextLevel = CrewController.NextLevel(row.ID);
        var isTraining = CrewController.IsTraining(row.ID);
        var isMet = m_nextLevel == null || Captain.Level >= m_nextLevel.CaptainRequirement;
        m_train.Object.Active = !isTraining && m_nextLevel != null;
        m_hurry.Active = m_progress.Active = isTraining;
        m_captainXPGroup.Active = isMet && m_nextLevel != null;
        m_captainXP.Text = "+" + m_nextLevel?.XP;
        m_status.Object.Active = !isMet;
        m_status.SetArguments(m_nextLevel?.CaptainRequirement);
        if (m_nextLevel != null)
        {
            UIUtils.SetInteractable(m_train, isMet);
            m_trainPrice.Prepare(m_nextLevel.Price, m_nextLevel.Currency, overrideColor: true, showZeroAsFree: true);
            m_trainTime.SetTextAndArguments("MB_TRAIN", new TrustedMarkup(StringUtils.DurationToString(CrewController.GetTrainingTime(m_nextLevel), UnitSize, false)));
        }
        var canQuick = StaticData.GetConfigBoolOrDefault("ENABLE_CREW_QUICK_TRAINING", false)
            && Captain.Level >= StaticData.GetConfigInt("QUICK_TRAINING_MIN_CAPTAIN_LEVEL") && CrewController.CanQuickTrain(row.ID) && !isTraining;
        m_quickTrain.Active = canQuick;
        if (canQuick)
        {
            m_quickSteps.SetArguments(QuickSteps);
            m_quickPrice.Prepare(CrewController.GetQuickTrainPriceHC(row.ID, QuickSteps), ResourceType.Type.HC, overrideColor: true);
        }
        UpdateDuration();
    }

    public void UpdateDuration()
    {
        if (!m_progress.Active)
            return;
        var (left, total) = (CrewController.TrainingTimeRemaining(), Math.Max(1, CrewController.GetCurrentTrainingTime()));
        m_bar.Value = Math.Clamp(1 - left / (float)total, 0, 1);
        m_time.Text = StringUtils.DurationToString(left, 36, true);
        m_hurryPrice.Prepare(CrewController.GetHurryPrice(), ResourceType.Type.HC, overrideColor: true, showZeroAsFree: true);
    }

    /// <summary>Only one officer trains at a time: offers to finish that training first.</summary>
    private static bool OfferToFinish()
    {
        if (!CrewController.IsTraining())
            return false;
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_ALREADY_TRAINING");
        dialog.SetText("MI_ALREADY_TRAINING");
        dialog.SetButtonText("MB_FINISH_NOW");
        dialog.ShowPrice(true);
        dialog.Price?.Prepare(CrewController.GetHurryPrice(), ResourceType.Type.HC, showZeroAsFree: true);
        dialog.SetOk(() =>
        {
            dialog.Pop();
            CrewController.HurryTraining();
        });
        dialog.SetClose(dialog.Pop);
        dialog.Show();
        return true;
    }

    public void UpgradeClicked()
    {
        if (!OfferToFinish() && m_row is { } row && m_nextLevel is { } next)
            ZorthResources.Spend(() => CrewController.StartTraining(row.ID), null, new Price(next.Currency, next.Price));
    }

    public void HurryClicked() => CrewController.HurryTraining();

    public void QuickTrainClicked()
    {
        if (!OfferToFinish() && m_row is { } row)
            CrewController.QuickTrain(row, QuickSteps);
    }
}
