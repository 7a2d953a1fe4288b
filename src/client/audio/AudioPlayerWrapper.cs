/*
 * Funnels every overload into SoundEvents.Post behind one check, CanPost, which drops null or
 * empty names and calls made while AudioManager or AudioSettings isn't alive. Dropped events
 * aren't queued, so they don't sound later.
 */
using Zorth.Engine;

namespace Zorth.Client.Audio;

/// <summary>Plays sounds: everything in the game posts its sound events here. They are ignored until the audio template is loaded.</summary>
public static class AudioPlayerWrapper
{
    private static bool CanPost(string? eventName) =>
        !string.IsNullOrEmpty(eventName) && AudioManager.Instance.IsAlive() && AudioSettings.Instance.IsAlive();

    public static void PostEvent(string? eventName) => PostEvent(eventName, SoundAction.Play, null);

    public static void PostEvent(string? eventName, SoundAction eventAction) => PostEvent(eventName, eventAction, null);

    public static void PostEvent(string? eventName, SceneObject? parentGameObject) => PostEvent(eventName, SoundAction.Play, parentGameObject);

    public static void PostEvent(string? eventName, SoundAction eventAction, SceneObject? parentGameObject)
    {
        if (CanPost(eventName))
            SoundEvents.Post(eventName, eventAction, parentGameObject);
    }

    public static void PostEvent(string? eventName, SoundAction eventAction, float parameter, SceneObject? parentGameObject)
    {
        if (!CanPost(eventName))
            return;
        // The parameter is set before the event is posted, for the same event and parent, so that
        // it is already there when the action runs.
        SoundEvents.SetParameter(eventName!, parentGameObject, parameter);
        SoundEvents.Post(eventName, eventAction, parentGameObject);
    }
}
