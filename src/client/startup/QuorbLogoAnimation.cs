using System.Collections;
using Zorth.Client.Audio;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>Plays the animation of the maker's logo, and raises an event at its end.</summary>
public sealed class QuorbLogoAnimation : Behaviour
{
    /// <summary>How long the logo stays in China, so that the notice on healthy gaming, which is required there, can be read.</summary>
    private const float NoticeSeconds = 6;

    /// <summary>The whole start has to fit into a few seconds, so the logo is short.</summary>
    [Bound] private float m_seconds = 2.5f;
    [Bound] private string m_audio = "";
    [Bound] private UiEvent m_onAnimationEnd = new();
    [Bound] private SceneObject m_healthyGamingText = null!;

    public UiEvent OnAnimationEnd => m_onAnimationEnd;

    protected override void OnStart()
    {
        if (Market.IsChina)
        {
            GetInChildren<Animator>()?.Speed = m_seconds / NoticeSeconds;
            StartRoutine(ShowNotice());
        }
        StartRoutine(Play());
        StartRoutine(Sound());
    }

    /// <summary>Shows the notice on healthy gaming as soon as the texts are loaded.</summary>
    private IEnumerator ShowNotice()
    {
        while (Localization.Instance.Locale == null)
            yield return null;
        m_healthyGamingText.Active = true;
    }

    /// <summary>Plays the logo's sound as soon as it is loaded, but not if that takes too long.</summary>
    private IEnumerator Sound()
    {
        for (var until = GameTime.RealTime + m_seconds / 2; GameTime.RealTime < until && SoundEvents.LengthOf(m_audio) == 0;)
            yield return null;
        AudioPlayerWrapper.PostEvent(m_audio);
    }

    private IEnumerator Play()
    {
        yield return Wait.Seconds(Market.IsChina ? NoticeSeconds : m_seconds);
        m_onAnimationEnd.Invoke();
    }
}
