using System.Numerics;
using Zorth.Battle;
using Zorth.Engine;

namespace Zorth.Audio;

/// <summary>Hears with the camera: what is as near as the watched ship has its full level.</summary>
public sealed class AudioEar : Behaviour
{
    private const float Nearest = 3.5f, Farthest = 10;

    protected override void OnLateUpdate()
    {
        var rig = SimpleCamera.Instance;
        if ((rig?.Camera ?? Camera.Main)?.Transform is not { } eye)
            return;
        var reach = rig == null ? Nearest : Vector3.Distance(eye.Position, rig.LookAtCurrent);
        SoundEvents.Ear = (eye.Position, eye.Right, Math.Clamp(reach, Nearest, Farthest));
    }
}
