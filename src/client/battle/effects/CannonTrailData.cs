using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>The lists of one trail, which are pooled by <see cref="CannonTrailPool"/>.</summary>
internal sealed class CannonTrailData
{
    private const int UsualLength = 200;

    /// <summary>The shell's positions, with its age there in W.</summary>
    public readonly List<Vector4> Samples = new(UsualLength);
    public readonly List<Vector3> Points = new(UsualLength);
    public readonly List<(float Width, Colour Colour)> Looks = new(UsualLength);

    public void Init()
    {
        Samples.Clear();
        ClearGeometry();
    }

    public void ClearGeometry()
    {
        Points.Clear();
        Looks.Clear();
    }
}
