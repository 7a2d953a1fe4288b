using System.Numerics;
using Zorth.Engine;

namespace Zorth;

/// <summary>Stands beside a scene's waves and tells how high they go where.</summary>
public sealed class AmplitudeMap : Behaviour
{
    /// <summary>Samples a side.</summary>
    [Bound] public int Resolution = 75;

    /// <summary>The side's length in the world.</summary>
    [Bound] public float Size = 200;

    [Bound] public float[]? Map;

    public AmplitudeGrid Grid { get; private set; } = new(2, 1, null);

    public float Max => Grid.Max;

    protected override void OnCreate() => Grid = new AmplitudeGrid(Resolution, Size, Map);

    public float Sample(Vector2 position) => Grid.Sample(position.X, position.Y);

    public float Sample(float x, float z) => Grid.Sample(x, z);
}
