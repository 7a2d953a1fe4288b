using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>What one trail fills anew all the time.</summary>
internal sealed class CannonTrailData
{
    private const int UsualLength = 200;

    /// <summary>Where the shell was, and its age there.</summary>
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
