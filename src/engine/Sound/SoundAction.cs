namespace Zorth.Engine;

public enum SoundAction
{
    Play,
    Stop,
    Pause,
    Resume,

    /// <summary>Stops all instances of the sound, of any owner.</summary>
    StopAll,
}
