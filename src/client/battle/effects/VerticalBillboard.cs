using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>Faces the camera and stays upright.</summary>
[UpdateOrder(UpdateOrders.Followers + 10)]
public sealed class VerticalBillboard : Behaviour
{
    protected override void OnLateUpdate()
    {
        if (SimpleCamera.Instance?.Camera is { } camera)
            Transform.LookAt(camera.Transform.Position with { Y = Transform.Position.Y });
    }
}
