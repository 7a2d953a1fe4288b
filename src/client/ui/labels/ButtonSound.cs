using Zorth.Client.Audio;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Plays a sound at every click of the button on the same object.</summary>
public sealed class ButtonSound : Behaviour
{
    [Bound] private string? m_event;

    public string? Event
    {
        get => m_event;
        set => m_event = value;
    }

    protected override void OnStart() => Get<Button>()?.Clicked.AddForGood(PlaySound);

    public void PlaySound()
    {
        if (!Presses.IsPassedOn)
            AudioPlayerWrapper.PostEvent(m_event);
    }
}
