using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A bubble in which somebody explains something. A new text comes with a little jump.</summary>
public sealed class TutorialNarrator : Behaviour
{
    private const string Jump = "Narrator";

    [Bound] private TextLocalizer m_text = null!;
    [Bound] private Animator m_animator = null!;

    public void SetText(string textId)
    {
        m_text.TextID = textId;
        if (IsOn)
            m_animator.Play(Jump);
    }
}
