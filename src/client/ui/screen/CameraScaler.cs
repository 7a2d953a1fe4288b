using Zorth.Engine;

namespace Zorth.UI;

/// <summary>Lets a camera without perspective come nearer on small screens.</summary>
public sealed class CameraScaler : Behaviour
{
    [Bound] private float m_originalOrthographicSize = 7.68f;

    protected override void OnCreate() => ApplyScale();

    public void ApplyScale() => Require<Camera>().OrthographicSize = m_originalOrthographicSize / (1 + 0.4f * Math.Clamp(UIScale.ScaleRaw - 1, 0, 1));
}
