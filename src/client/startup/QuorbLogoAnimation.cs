using System.Collections;
using Zorth.Client.Audio;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>Plays the maker's logo and tells when it has been seen long enough.</summary>
public sealed class QuorbLogoAnimation : Behaviour
{
    /// <summary>Long enough to read the notice on healthy gaming, which the Chinese market demands.</summary>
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

    /// <summary>The texts are being loaded meanwhile.</summary>
    private IEnumerator ShowNotice()
    {
        while (Localization.Instance.Locale == null)
            yield return null;
        m_healthyGamingText.Active = true;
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
        yield return Wait.Seconds(Market.IsChina ? NoticeSeconds : m_seconds);
        m_onAnimationEnd.Invoke();
    }
}
