using System.Collections;
using Zorth.Client.Audio;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>Plays the maker's logo and tells when it has been seen long enough.</summary>
public sealed class QuorbLogoAnimation : Behaviour
{
    /// <summary>The whole start has to fit into a few seconds, so the logo is short.</summary>
    [Bound] private float m_seconds = 2.5f;
    [Bound] private string m_audio = "";
    [Bound] private UiEvent m_onAnimationEnd = new();

    public UiEvent OnAnimationEnd => m_onAnimationEnd;

    protected override void OnStart()
    {
        StartRoutine(Play());
        StartRoutine(Sound());
    }

    /// <summary>The first picture comes before the first sound is ready.</summary>
    private IEnumerator Sound()
    {
        for (var until = GameTime.RealTime + m_seconds / 2; GameTime.RealTime < until && SoundEvents.LengthOf(m_audio) == 0;)
            yield return null;
        AudioPlayerWrapper.PostEvent(m_audio);
    }

    private IEnumerator Play()
    {
        yield return Wait.Seconds(m_seconds);
        m_onAnimationEnd.Invoke();
    }
}
