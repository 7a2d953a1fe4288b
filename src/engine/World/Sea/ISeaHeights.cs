using System.Numerics;

namespace Zorth.Engine;

/// <summary>Provides the height and slope of the sea at the present moment.</summary>
public interface ISeaHeights
{
    /// <summary>The normal in x, y, z and the height in w.</summary>
    Vector4 At(float x, float z);
}
