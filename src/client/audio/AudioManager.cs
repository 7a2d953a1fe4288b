using Zorth.Engine;

namespace Zorth.Client.Audio;

/// <summary>Brings the sound events to life. While there is none, every post is dropped.</summary>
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
