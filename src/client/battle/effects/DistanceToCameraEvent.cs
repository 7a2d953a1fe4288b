using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Sets the distance to the camera as a parameter of a sound event. It must come before the component that posts the event.</summary>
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
