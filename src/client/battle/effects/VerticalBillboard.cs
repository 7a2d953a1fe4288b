using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Turns its object towards the camera, but only about the vertical axis.</summary>
[UpdateOrder(UpdateOrders.Trails)]
public sealed class VerticalBillboard : Behaviour
{
    protected override void OnLateUpdate()
    {
        if ((SimpleCamera.Instance?.Camera ?? Camera.Main) is { } camera)
            Transform.LookAt(camera.Transform.Position with { Y = Transform.Position.Y });
    }
}
