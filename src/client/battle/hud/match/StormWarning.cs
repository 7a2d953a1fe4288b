using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Warns a player who is outside the safe circle, with an arrow to its middle.</summary>
public sealed class StormWarning : Behaviour
{
    [Bound] private SceneObject m_root = null!;
    [Bound] private SceneObject m_arrow = null!;
    [Bound] private SceneObject m_soon = null!;

    protected override void OnLateUpdate()
    {
        var place = InstanceController.Instance?.CurrentPlayerBoat is { } ship && ship.IsAlive() && ship.HP != 0 ? ship.Transform.Position : (Vector3?)null;
        m_root.Active = place is { } at && SafeArea.Instance?.IsOutside(at) == true;
        if (m_root.Active)
            m_arrow.Transform.LocalAngles = new Vector3(0, 0, AngleTo(SafeArea.Instance!.Middle - new Vector2(place!.Value.X, place.Value.Z)));
        foreach (var part in (ReadOnlySpan<SceneObject>)[m_root, m_soon])
        {
            if (part.Active)
                PlayerIndicators.KeepFree(part.Rect);
        }
    }

    /// <summary>The angle of the arrow for a direction. Up is the direction of the camera.</summary>
    private static float AngleTo(Vector2 way)
    {
        var ahead = Camera.Main?.Transform.Forward ?? Vector3.UnitZ;
        return (MathF.Atan2(-way.X, way.Y) - MathF.Atan2(-ahead.X, ahead.Z)) * 180 / MathF.PI;
    }
}
