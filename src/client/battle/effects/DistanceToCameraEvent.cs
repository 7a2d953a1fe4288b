using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Tells a sound event how far from the camera its object appeared. Stands before the component that posts the event.</summary>
public sealed class DistanceToCameraEvent : Behaviour
{
    [Bound] private string m_event = "";
    [Bound] private string m_parameterName = "distance";

    protected override void OnStart()
    {
        if ((SimpleCamera.Instance?.Camera ?? Camera.Main) is { } camera)
            SoundEvents.SetParameter(m_event, Object, Vector3.Distance(Transform.Position, camera.Transform.Position), m_parameterName);
    }
}
