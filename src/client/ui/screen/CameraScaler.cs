using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Lets a camera without perspective show everything larger on small screens, by 1.4 times at most.</summary>
public sealed class CameraScaler : Behaviour
{
    /// <summary>Half the height that the camera sees on a screen of normal size.</summary>
    [Bound] private float m_originalOrthographicSize = 7.68f;

    protected override void OnCreate() => ApplyScale();

    public void ApplyScale() => Require<Camera>().OrthographicSize = m_originalOrthographicSize / (1 + 0.4f * Math.Clamp(UIScale.ScaleRaw - 1, 0, 1));
}
