using System.Numerics;

namespace Zorth.Engine;

/// <summary>How high the sea stands, and which way it leans, at this moment.</summary>
public interface ISeaHeights
{
    /// <summary>The normal in x, y, z and the height in w.</summary>
    Vector4 At(float x, float z);
}
