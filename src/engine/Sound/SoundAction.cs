namespace Zorth.Engine;

public enum SoundAction
{
    Play,
    Stop,
    Pause,
    Resume,

    /// <summary>Stops every instance, whoever owns it.</summary>
    StopAll,
}
