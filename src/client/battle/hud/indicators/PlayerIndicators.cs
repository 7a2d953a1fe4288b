using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>
/// The layer of the screen for what follows objects in the world: names over ships, arrows and the reticle. It covers the canvas, and its local space has
/// canvas units and its origin in the middle.
/// </summary>
[UpdateOrder(UpdateOrders.Trails)]
public sealed class PlayerIndicators : SingletonBehaviour<PlayerIndicators>
{
    /// <summary>A length for positions on this layer, in canvas units.</summary>
    public const float Unit = 100;

    private Matrix4x4 m_3DWorldToClipSpace = Matrix4x4.Identity, m_clipSpaceToHUDWorld = Matrix4x4.Identity, m_3DWorldToHUDWorld = Matrix4x4.Identity;

    /// <summary>The upper limit for indicators. The clock and the list of ships are above it.</summary>
    public float Top => Object.Rect.Height / 2 - 190;

    /// <summary>The least angle between two arrows round the player's ship, and the speed at which they move apart, in degrees and degrees a second.</summary>
    private const float ArrowGap = 22, ArrowSpeed = 180;

    private sealed class Arrow
    {
        public float Shift;
        public long Frame = -1;
    }

    private readonly Dictionary<Transform, Arrow> m_arrows = [];

    /// <summary>The angles of the arrows that were placed in this frame, in degrees.</summary>
    private readonly List<float> m_taken = [];

    internal IndicatorCrowd? Crowd { get; private set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        Crowd = Object.GetOrAdd<IndicatorCrowd>();
    }

    protected override void OnLateUpdate()
    {
        if (Camera.Main is not { } camera)
            return;
        m_3DWorldToClipSpace = camera.ViewProjection;
        var size = Object.Rect.Size / 2;
        m_clipSpaceToHUDWorld = Matrix4x4.CreateScale(size.X, size.Y, 1);
        m_3DWorldToHUDWorld = m_3DWorldToClipSpace * m_clipSpaceToHUDWorld;
        m_taken.Clear();
    }

    /// <summary>Finds a direction for an arrow in which it doesn't cover those that were placed before.</summary>
    private Vector2 FindRoom(Transform group, Vector2 way)
    {
        if (!m_arrows.TryGetValue(group, out var arrow))
            m_arrows[group] = arrow = new Arrow();
        var angle = MathF.Atan2(way.X, way.Y) * 180 / MathF.PI;
        var wanted = FreeAngle(angle, m_taken, arrow.Shift) - angle;
        // An arrow that has just appeared doesn't move but gets its place at once.
        var most = arrow.Frame == GameTime.Frame - 1 ? ArrowSpeed * GameTime.Delta : 360;
        arrow.Shift += Math.Clamp(wanted - arrow.Shift, -most, most);
        arrow.Frame = GameTime.Frame;
        m_taken.Add(angle + wanted);
        var (sin, cos) = MathF.SinCos((angle + arrow.Shift) * MathF.PI / 180);
        return new Vector2(sin, cos);
    }

    /// <summary>The angle nearest to the wanted one that keeps its distance from those that are taken.</summary>
    /// <param name="side">The arrow's previous shift. It stays on that side if possible, so that two arrows don't swap all the time.</param>
    public static float FreeAngle(float wanted, IReadOnlyList<float> taken, float side)
    {
        bool IsFree(float angle)
        {
            for (var i = 0; i < taken.Count; i++)
            {
                if (MathF.Abs(MathF.IEEERemainder(taken[i] - angle, 360)) < ArrowGap - 0.01f)
                    return false;
            }
            return true;
        }
        if (IsFree(wanted))
            return wanted;
        var best = (Angle: wanted, Cost: float.MaxValue);
        for (var i = 0; i < taken.Count; i++)
        {
            for (var way = -1; way <= 1; way += 2)
            {
                var shift = MathF.IEEERemainder(taken[i] + way * ArrowGap - wanted, 360);
                var cost = MathF.Abs(shift) + (side * shift < 0 ? ArrowGap : 0);
                if (cost < best.Cost && IsFree(wanted + shift))
                    best = (wanted + shift, cost);
            }
        }
        return best.Angle;
    }

    /// <summary>Keeps the indicators off another part of the screen. It must be called in each frame.</summary>
    public static void KeepFree(RectTransform part)
    {
        if (Instance is not { Crowd: { } crowd } signs)
            return;
        var corner = signs.Transform.ToLocal(part.Object.Transform.ToWorld(new Vector3(part.Rect.Min, 0)));
        crowd.Reserve(new Rect(corner.X, corner.Y, part.Width, part.Height));
    }

    private static Vector3 Project(Vector3 point, in Matrix4x4 matrix)
    {
        var projected = Vector4.Transform(new Vector4(point, 1), matrix);
        return new Vector3(projected.X, projected.Y, projected.Z) / (MathF.Abs(projected.W) < 1e-6f ? 1e-6f : projected.W);
    }

    public Vector3 TransformWorldToHUD(Vector3 world) => Project(world, m_3DWorldToHUDWorld);

    /// <summary>Transforms a point to clip space, which goes from -1 to 1 on the screen. Points behind the camera are mirrored.</summary>
    public Vector3 TransformWorldToClipSpace(Vector3 world) => Project(world, m_3DWorldToClipSpace);

    public Vector3 TransformClipSpaceToHUD(Vector3 clip) => Project(clip, m_clipSpaceToHUDWorld);

    /// <summary>The scale for indicators at a distance: 1 up to 15 units, three quarters from 35 units on.</summary>
    public static float ScaleAt(float distance) => MathF.Floor(100 - 25 * Math.Clamp((distance - 15) / 20, 0, 1)) / 100;

    /// <summary>
    /// Places an arrow on an ellipse round the player's ship, pointing to a target that is out of view.
    /// </summary>
    /// <returns>False if the target is in view, so that no arrow is needed.</returns>
    public bool PointTo(Vector3 target, Boat own, Transform group, Transform arrow, float scale)
    {
        var clip = TransformWorldToClipSpace(target);
        var ahead = IsAhead(target);
        if (ahead && clip.X is >= -1 and <= 1 && clip.Y is >= -1 and <= 1)
            return false;
        var ownPlace = (own.MeshRoot?.Transform ?? own.Transform).Position;
        var from = TransformWorldToClipSpace(ownPlace);
        var way = new Vector2(clip.X - from.X, clip.Y - from.Y);
        way = way.Length() > 1e-5f ? Vector2.Normalize(way) : Vector2.Zero;
        if (!ahead)
            way = -way;
        var shape = Object.Rect.Height / Math.Max(Object.Rect.Width, 1);
        var stand = FindRoom(group, way);
        var place = TransformClipSpaceToHUD(new Vector3(from.X + 0.35f * stand.X * shape, from.Y + 0.22f * stand.Y, 0));
        group.LocalPosition = place with { Z = 0 };
        group.LocalScale = new Vector3((1 - 0.5f * MathF.Min(Vector3.Distance(target, ownPlace) / 50, 1)) * scale);
        arrow.LocalAngles = new Vector3(0, 0, MathF.Atan2(-way.X, way.Y) * 180 / MathF.PI);
        return true;
    }

    /// <summary>Whether a position is in front of the camera.</summary>
    public static bool IsAhead(Vector3 place) => Camera.Main is { } camera && Vector3.Dot(place - camera.Transform.Position, camera.Transform.Forward) > 0;
}
