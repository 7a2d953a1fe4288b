using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Audio;

/// <summary>Puts the listener of all sounds at the camera. Sounds as near as the watched ship, or nearer, are heard at full volume.</summary>
public sealed class AudioEar : Behaviour
{
    private const float Nearest = 3.5f, Farthest = 10;

    /// <summary>The point that the camera looks at; null if there is none in particular.</summary>
    public static Vector3? Watched { get; set; }

    protected override void OnLateUpdate()
    {
        if (Camera.Main?.Transform is not { } eye)
            return;
        var fullVolumeDistance = Watched is { } place ? Vector3.Distance(eye.Position, place) : Nearest;
        SoundEvents.Listener = (eye.Position, eye.Right, Math.Clamp(fullVolumeDistance, Nearest, Farthest));
    }
}
