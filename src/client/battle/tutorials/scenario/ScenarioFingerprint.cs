using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Battle.Tutorials;

/// <summary>A place that a scripted battle asks the player to press. It is complete when it was the last one needed, and all are released again.</summary>
public sealed class ScenarioFingerprint : Behaviour, IPointerPress, IPointerRelease
{
    private Box<int> m_counter = new();
    private bool m_done;

    public ZorthEvent Complete { get; } = new();

    /// <summary>Sets the counter of pressed places, which all places of a prompt share.</summary>
    public void SetCounter(Box<int> counter) => m_counter = counter;

    protected override void OnEnable() => m_done = false;

    public void OnPointerPress(PointerEvent e)
    {
        m_done |= ++m_counter.Value == TutorialFingerprint.Needed;
        TutorialFingerprint.Tint(this, true);
    }

    public void OnPointerRelease(PointerEvent e)
    {
        m_counter.Value--;
        TutorialFingerprint.Tint(this, false);
        if (m_counter.Value == 0 && m_done)
            Complete.Invoke();
    }
}
