using Zorth.Engine;

namespace Zorth.Client.Audio;

/// <summary>Loads the sound events. Until it exists, <see cref="AudioPlayerWrapper"/> plays nothing.</summary>
public sealed class AudioManager : SingletonPersistentBehaviour<AudioManager>
{
    protected override void OnCreate()
    {
        if (!AwakeBase())
            return;
        SoundEvents.Load(Path.Combine(Content.Root, "sounds"));
        SoundEvents.PrepareEffects();
    }
}
