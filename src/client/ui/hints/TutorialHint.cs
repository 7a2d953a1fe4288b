using System.Collections;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A hint that appears after a delay, for players who haven't found out by then.</summary>
public sealed class TutorialHint : Behaviour
{
    [Bound] private float m_delay;

    protected override void OnCreate() => StartRoutine(Enter());

    private IEnumerator Enter()
    {
        yield return Wait.Seconds(m_delay);
        Get<Animator>()?.SetTrigger("TutorialHintEnter");
    }
}
