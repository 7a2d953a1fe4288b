/*
 * Keeps a clip playing on a ship and sets its volume from the ship's speed until the ship is dead.
 * Disabling the component, which OnUpdate does at death, stops the clip through OnDisable.
 */
using Zorth.Client.Audio;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Sound;

/// <summary>Plays the sound of the water along a ship's hull: the faster the ship, the louder.</summary>
public sealed class BoatSailSound : Behaviour
{
    [Bound] private string m_clip = "sail";
    private Boat? m_boat;

    protected override void OnStart() => m_boat = Get<Boat>();

    protected override void OnUpdate()
    {
        if (m_boat == null)
            return;
        if (m_boat.Dead)
        {
            Enabled = false;
            return;
        }
        if (!SoundEvents.IsPlaying(m_clip, Object))
            AudioPlayerWrapper.PostEvent(m_clip, Object);
        else
            SoundEvents.SetVolume(m_clip, Object, Math.Min(1, m_boat.Canonical.Velocity.Length()));
    }

    protected override void OnDisable() => AudioPlayerWrapper.PostEvent(m_clip, SoundAction.Stop, Object);
}
