/*
 * Starts an engine sound when the listener comes within m_audibleDistance of a living ship, and
 * stops it when the listener leaves or the ship dies. While it plays, OnUpdate passes on the
 * ship's speed as a parameter. m_engineSoundPlaying makes start and stop happen once per change,
 * not in each frame.
 */
using Zorth.Client.Audio;
using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Battle.Sound;

/// <summary>Plays the sound of a ship's engine near the camera, with the ship's speed as a parameter. There is none in the harbour.</summary>
public sealed class BoatVelocityEvent : Behaviour
{
    private const float ChangeThreshold = 0.025f;

    [Bound] private string m_event = "engine";
    [Bound] private float m_audibleDistance = 7;
    private Boat? m_boat;
    private float m_previousSetVelocity;
    private bool m_engineSoundPlaying;

    protected override void OnCreate()
    {
        // Without map data the component is removed too, just as in the harbour.
        if (PlayedMap.MapData is null or { Type: MapType.Type.HUB })
            Destroy();
    }

    protected override void OnStart()
    {
        m_boat = GetInParents<Boat>();
        if (m_boat == null)
            Enabled = false;
    }

    protected override void OnUpdate()
    {
        if (m_boat!.Dead || System.Numerics.Vector3.Distance(Transform.Position, SoundEvents.Listener.Position) >= m_audibleDistance)
        {
            if (m_engineSoundPlaying)
                AudioPlayerWrapper.PostEvent(m_event, SoundAction.Stop, Object);
            m_engineSoundPlaying = false;
            return;
        }
        if (!m_engineSoundPlaying)
        {
            AudioPlayerWrapper.PostEvent(m_event, Object);
            m_engineSoundPlaying = true;
        }
        var speed = m_boat.Canonical.Velocity.Length();
        // The comparison is with the last speed sent, so slow changes add up: after 1.00, a speed
        // of 1.02 is skipped but 1.03 is sent.
        if (Math.Abs(speed - m_previousSetVelocity) < ChangeThreshold)
            return;
        // A ship that has almost stopped counts as still: going from 0.04 to 0.01 sends 0.
        m_previousSetVelocity = speed < ChangeThreshold ? 0 : speed;
        SoundEvents.SetParameter(m_event, Object, m_previousSetVelocity);
    }

    protected override void OnDestroy() => AudioPlayerWrapper.PostEvent(m_event, SoundAction.Stop, Object);
}
