/*
 * Shows one crew member and passes a click on to CrewUI. Prepare must set the row first; after
 * that Refresh redraws the level and training signs whenever the crew or the captain's level
 * changes. Between those events a routine updates the training bar and the time once a second. All
 * buttons share a static reference to the current one, through which a new selection clears the
 * old.
 */
using System.Collections;
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>A button that selects a crew member. Shows the member's level, or the progress of the training.</summary>
public sealed class CrewButton : Behaviour
{
    private static CrewButton? s_current;

    [Bound] private Image m_background = null!;
    [Bound] private Image m_image = null!;
    [Bound] private SceneObject m_selected = null!;
    [Bound] private SceneObject m_train = null!;
    [Bound] private SceneObject m_maxLevel = null!;
    [Bound] private SceneObject m_progress = null!;
    [Bound] private Gauge m_bar = null!;
    [Bound] private Label m_time = null!;
    [Bound] private Label m_level = null!;

    public CrewRow Row { get; private set; } = null!;

    public void Prepare(CrewRow row)
    {
        Row = row;
        Object.Name = string.Create(CultureInfo.InvariantCulture, $"CrewButton ({row.ID})");
        m_image.Sprite = SceneAssets.GetOrDefault<Sprite>(row.Icon);
        m_background.Colour = row.Color;
        Refresh();
    }

    public void Refresh()
    {
        // Without crew data the button stays as it is until a later event or enabling calls this
        // again.
        if (CrewController.Crew == null)
            return;
        var (level, max) = (CrewController.GetLevel(Row.ID), CrewController.GetMaxLevel(Row.ID));
        var isTraining = CrewController.IsTraining(Row.ID);
        m_level.Text = level == max ? $"<color=white>{level}/{max}</color>" : $"{level}/{max}";
        m_level.Object.Active = !isTraining;
        m_progress.Active = isTraining;
        m_maxLevel.Active = level == max && !isTraining;
        // The sign needs two things: nobody in the crew is training, and this member can be
        // trained.
        m_train.Active = !CrewController.IsTraining() && CrewController.CanTrain(Row.ID);
        UpdateDuration();
    }

    protected override void OnEnable()
    {
        this.Listen(CrewController.OnChanged, Refresh);
        this.Listen(Captain.OnCaptainLevelChanged, Refresh);
        // The button can be enabled before Prepare has given it a row, and Refresh needs the row's
        // ID.
        if (Row != null!)
            Refresh();
        StartRoutine(Count());
    }

    private IEnumerator Count()
    {
        while (true)
        {
            yield return Wait.Seconds(1);
            UpdateDuration();
        }
    }

    private void UpdateDuration()
    {
        // Refresh shows the progress object only while this member trains, so its state serves as
        // the flag here.
        if (!m_progress.Active)
            return;
        m_bar.Value = CrewController.TrainingProgress;
        m_time.SetText(() => StringUtils.DurationToString(CrewController.TrainingTimeRemaining(), 24, true));
    }

    public void Clicked()
    {
        CrewUI.Instance?.Select(Row);
        SetSelected(true);
        Account.Current.OnEntered.Invoke(TutorialRow.Trigger.SELECT_CREW);
    }

    public void SetSelected(bool selected)
    {
        // The previous button may have been destroyed in the meantime, so it is touched only while
        // alive.
        if (s_current != this && s_current.IsAlive())
            s_current.m_selected.Active = false;
        // This button becomes the current one even when it is being deselected.
        s_current = this;
        m_selected.Active = selected;
        if (selected)
            CrewController.OnCrewSelected.Invoke();
    }

    protected override void OnDestroy()
    {
        // Only the current button clears the reference; another one being destroyed must not lose
        // the selection.
        if (s_current == this)
            s_current = null;
    }
}
