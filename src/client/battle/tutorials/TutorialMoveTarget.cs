using System.Numerics;
using Zorth.Client.Battle.SeaEffects;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Tutorials;

/// <summary>A ring on the water into which the player has to sail.</summary>
public sealed class TutorialMoveTarget : Behaviour
{
    /// <summary>Raised when the player's ship has reached a ring.</summary>
    public static readonly ZorthEvent OnEnter = new();

    [Bound] private float m_radius = 2.5f;
    [Bound] private Colour m_colour = Colour.White;
    private Decal? m_decal;

    protected override void OnCreate()
    {
        if (m_radius != 0)
            m_decal = AddMark(Object, m_radius, m_colour);
    }

    /// <summary>Adds a round mark on the water to an object.</summary>
    internal static Decal AddMark(SceneObject place, float radius, Colour colour)
    {
        var decal = place.GetOrAdd<Decal>();
        decal.SetRadius(radius);
        decal.SetColour(colour);
        return decal;
    }

    protected override void OnUpdate()
    {
        if (InstanceController.Instance?.CurrentPlayerBoat is not { } ship || !OnEnter.HasListeners || !IsReached(ship))
            return;
        OnEnter.Invoke();
        Object.Active = false;
    }

    /// <summary>Whether a ship is inside the ring, or has passed it.</summary>
    private bool IsReached(Boat ship)
    {
        var way = HullPosition(ship) - Transform.Position;
        var forward = Transform.Forward;
        return Vector3.Dot(way - m_radius / 2 * forward, forward) > 0 || way.ToPlane().magnitude < m_radius;
    }

    /// <summary>The position of a ship's drawn hull.</summary>
    internal static Vector3 HullPosition(Boat ship) => (ship.MeshRoot?.Transform ?? ship.Transform).Position;

    protected override void OnLateUpdate()
    {
        if (m_radius != 0)
            m_decal?.SetRadius(m_radius);
    }
}
