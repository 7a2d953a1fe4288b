using Zorth.Client.Audio;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Plays a sound whenever the toggle on the same object changes.</summary>
public sealed class ToggleSound : Behaviour
{
    [Bound] private string? m_event;

    public string? Event
    {
        get => m_event;
        set => m_event = value;
    }

    protected override void OnStart() => Get<Toggle>()?.Changed.Add(_ => PlaySound());

    public void PlaySound() => AudioPlayerWrapper.PostEvent(m_event);
}
