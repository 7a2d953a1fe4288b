using System.Numerics;
using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>Tells a sound how far from the camera it begins.</summary>
public sealed class DistanceToCameraEvent : Behaviour
{
    [Bound] private string m_event = "";

    protected override void OnStart()
    {
        if (SimpleCamera.Instance?.Camera is { } camera)
            SoundEvents.SetParameter(m_event, Object, Vector3.Distance(Transform.Position, camera.Transform.Position));
    }
}
