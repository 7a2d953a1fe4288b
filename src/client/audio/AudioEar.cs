using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Audio;

/// <summary>Hears with the camera: what is as near as the watched ship has its full level.</summary>
public sealed class AudioEar : Behaviour
{
    private const float Nearest = 3.5f, Farthest = 10;

    /// <summary>What the camera looks at; null where it looks at nothing in particular.</summary>
    public static Vector3? Watched { get; set; }

    protected override void OnLateUpdate()
    {
        if (Camera.Main?.Transform is not { } eye)
            return;
        var reach = Watched is { } place ? Vector3.Distance(eye.Position, place) : Nearest;
        SoundEvents.Ear = (eye.Position, eye.Right, Math.Clamp(reach, Nearest, Farthest));
    }
}
