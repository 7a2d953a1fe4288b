using Zorth.Engine;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>One officer to choose.</summary>
public sealed class CrewButton : Behaviour
{
    private static CrewButton? sm_current;

    [Bound] private Image m_image = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private SceneObject m_selected = null!;
    [Bound] private SceneObject m_stateIcon = null!;
    [Bound] private SceneObject m_maxLevel = null!;
    [Bound] private SceneObject m_progress = null!;
    [Bound] private Gauge m_bar = null!;
    [Bound] private Label m_time = null!;
    [Bound] private Label m_level = null!;

    public CrewRow Row { get; private set; } = null!;

    public void Prepare(CrewRow row)
    {
        Row = row;
        Object.Name = $"CrewButton ({row.ID})";
        m_image.Sprite = SceneAssets.GetOrDefault<Sprite>(row.Icon);
        m_name.SetTextAndArguments(row.Name);
        Refresh();
    }

    public void Refresh()
    {
        if (CrewController.Crew == null)
            return;
        var (level, max) = (CrewController.GetLevel(Row.ID), CrewController.GetMaxLevel(Row.ID));
        m_level.Text = $"{level}/{max}";
        var isTraining = CrewController.IsTraining(Row.ID);
        m_progress.Active = isTraining;
        m_maxLevel.Active = level == max;
        m_stateIcon.Active = !CrewController.IsTraining() && CrewController.CanTrain(Row.ID);
        UpdateDuration();
    }

    protected override void OnEnable()
    {
        if (Row != null!)
            Refresh();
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

    private void UpdateDuration()
    {
        if (!m_progress.Active)
            return;
        var (left, total) = (CrewController.TrainingTimeRemaining(), Math.Max(1, CrewController.GetCurrentTrainingTime()));
        m_bar.Value = Math.Clamp(1 - left / (float)total, 0, 1);
        m_time.Text = StringUtils.DurationToString(left, 24, true);
    }

    public void Clicked()
    {
        CrewUI.Instance?.Select(Row);
        SetSelected(true);
        Account.Current.OnEntered.Invoke(TutorialRow.Trigger.SELECT_CREW);
    }

    public void SetSelected(bool selected)
    {
        if (sm_current != this && sm_current.IsAlive())
            sm_current.m_selected.Active = false;
        sm_current = this;
        m_selected.Active = selected;
        if (selected)
            CrewController.OnCrewSelected.Invoke();
    }

    protected override void OnDestroy()
    {
        if (sm_current == this)
            sm_current = null;
    }
}
