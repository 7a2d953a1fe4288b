/*
 * Polls the crew's state twice a second and switches the button between a training bar, a sign
 * that nobody trains and a badge. Enabling starts two routines: one waits for the map and then
 * polls without end, the other waits for the loading screen to go and then builds the pier ahead.
 * Both do their work only if the feature is unlocked at the captain's level.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>The harbour's button to the crew's screen. Shows the current training, or a badge if one can be started.</summary>
public sealed class CrewButtonNotification : Behaviour
{
    [Bound] private SceneObject m_notificationIcon = null!;
    [Bound] private SceneObject m_notTraining = null!;
    [Bound] private CountdownProgressBar m_progress = null!;
    [Bound] private SceneObject m_view = null!;
    /// <summary>
    /// The frames the bar was last prepared with, compared in Watch to notice a new training.
    /// </summary>
    private (uint Begin, uint End) m_training;

    private static bool IsUnlocked => StaticData.IsUnlocked(Unlock.Bit.TALENTS, (int)Captain.Level);

    protected override void OnEnable()
    {
        StartRoutine(Watch());
        StartRoutine(BuildPier());
    }

    private static System.Collections.IEnumerator BuildPier()
    {
        yield return LoadingScreen.UntilGone;
        if (IsUnlocked)
            CrewPier.BuildAhead();
    }

    /// <summary>Updates the button again and again.</summary>
    private System.Collections.IEnumerator Watch()
    {
        yield return Wait.Until(() => Account.Current.IsMapShown);
        while (true)
        {
            m_notificationIcon.Active = IsUnlocked && !Account.Current.IsInTutorial && CrewController.CanTrain();
            m_progress.Object.Active = IsUnlocked && CrewController.IsTraining();
            m_notTraining.Active = IsUnlocked && !CrewController.IsTraining() && !CrewController.IsCrewMaxLevel();
            // The bar is prepared only when the begin or end frame differs from the last one, not
            // on every pass.
            if (m_progress.Object.Active && CrewController.TrainingFrames is var training && training != m_training)
            {
                m_training = training;
                m_progress.Prepare(training.Begin, training.End);
            }
            yield return Wait.Seconds(0.5f);
        }
    }

    public void Open() => m_view.Active = true;
}
