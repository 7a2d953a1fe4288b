using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Tests;

public sealed class BattleCameraTests : IDisposable
{
    private sealed class Still : CameraController;

    private readonly HeadlessLoop m_loop = new();

    public void Dispose() => m_loop.Dispose();

    private static Still Look(int priority, float weight, Vector3 from)
    {
        var made = SceneObject.Create("View").AddComponent<Still>();
        (made.Weight, made.PositionTarget) = (weight, from);
        made.Priority = priority;
        return made;
    }

    [Fact]
    public void ViewsAreBlendedFromTheLowestPriorityUp()
    {
        var over = Look(2, 0.5f, new Vector3(0, 10, 0));
        var camera = SceneObject.Create("Camera");
        camera.AddComponent<Camera>();
        var rig = camera.AddComponent<SimpleCamera>();
        // The lowest one counts fully, whatever its weight; who woke before the rig is there too.
        Look(1, 0, new Vector3(0, 20, 0));
        rig.Reset(Vector3.UnitZ, Vector3.Zero);
        m_loop.Run(3);
        Assert.Equal(15, camera.Transform.Position.Y, 0.01f);
        over.Enabled = false;
        m_loop.Run(3);
        Assert.Equal(20, camera.Transform.Position.Y, 0.01f);
    }

    [Fact]
    public void ShakesFadeAndKeepTheirDistance()
    {
        var shaker = new CameraShaker();
        shaker.Add(new ShakeEffect(Vector3.Zero, 10, 1, -7, 1, 5));
        m_loop.Run(0.1);
        shaker.Update();
        Assert.NotEqual(Vector3.Zero, shaker.Apply(new Vector3(0.5f, 0, 0), 0));
        Assert.Equal(Vector3.Zero, shaker.Apply(new Vector3(6, 0, 0), 0));
        for (var i = 0; i < 60; i++)
        {
            m_loop.Step();
            shaker.Update();
        }
        Assert.Equal(Vector3.Zero, shaker.Apply(new Vector3(0.5f, 0, 0), 0));
    }
}
