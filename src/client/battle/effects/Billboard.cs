using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>Always faces the camera.</summary>
[UpdateOrder(UpdateOrders.Followers + 10)]
public sealed class Billboard : Behaviour
{
    protected override void OnLateUpdate()
    {
        if (SimpleCamera.Instance?.Camera is { } camera)
            Transform.LookAt(camera.Transform.Position);
    }
}
