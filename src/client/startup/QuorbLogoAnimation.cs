using System.Collections;
using Zorth.Audio;
using Zorth.Engine;

namespace Zorth.Startup;

/// <summary>Plays the maker's logo and tells when it has been seen long enough.</summary>
public sealed class QuorbLogoAnimation : Behaviour
{
    /// <summary>The whole start has to fit into a few seconds, so the logo is short.</summary>
    [Bound] private float m_seconds = 2.5f;
    [Bound] private string m_audio = "";
    [Bound] private UiEvent m_onAnimationEnd = new();

    public UiEvent OnAnimationEnd => m_onAnimationEnd;

    protected override void OnStart() => StartRoutine(Play());

    private IEnumerator Play()
    {
        AudioPlayerWrapper.PostEvent(m_audio);
        yield return Wait.Seconds(m_seconds);
        m_onAnimationEnd.Invoke();
    }
}
