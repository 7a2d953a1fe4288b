using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Turns its object so that its forward axis points at the camera.</summary>
[UpdateOrder(UpdateOrders.Trails)]
public sealed class Billboard : Behaviour
{
    protected override void OnLateUpdate()
    {
        if ((SimpleCamera.Instance?.Camera ?? Camera.Main) is { } camera)
            Transform.LookAt(camera.Transform.Position);
    }
}
