using System.Collections;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A hint that comes only to whoever takes long.</summary>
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
