using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>
/// The layer of the screen that follows the world: names over ships, arrows, the reticle. It covers the canvas; its own space counts canvas units
/// from the middle.
/// </summary>
[UpdateOrder(UpdateOrders.Trails)]
public sealed class PlayerIndicators : SingletonBehaviour<PlayerIndicators>
{
    /// <summary>Canvas units.</summary>
    public const float Unit = 100;

    private Matrix4x4 m_3DWorldToClipSpace = Matrix4x4.Identity, m_clipSpaceToHUDWorld = Matrix4x4.Identity, m_3DWorldToHUDWorld = Matrix4x4.Identity;

    /// <summary>The clock and the ships' cards stand above; a sign there would hide behind them.</summary>
    public float Top => Object.Rect.Height / 2 - 190;

    /// <summary>Arrows round the own ship lie at least so many degrees apart, and glide there so fast.</summary>
    private const float ArrowGap = 22, ArrowSpeed = 180;

    private sealed class Arrow
    {
        public float Shift;
        public long Frame = -1;
    }

    private readonly Dictionary<Transform, Arrow> m_arrows = [];

    /// <summary>Where arrows stand in this frame, in degrees.</summary>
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

    /// <summary>Ships astern lie in much the same direction, and their arrows would cover each other: who comes later stands beside those before.</summary>
    private Vector2 FindRoom(Transform group, Vector2 way)
    {
        if (!m_arrows.TryGetValue(group, out var arrow))
            m_arrows[group] = arrow = new Arrow();
        var angle = MathF.Atan2(way.X, way.Y) * 180 / MathF.PI;
        var wanted = FreeAngle(angle, m_taken, arrow.Shift) - angle;
        // One that has just appeared stands in its place at once.
        var most = arrow.Frame == GameTime.Frame - 1 ? ArrowSpeed * GameTime.Delta : 360;
        arrow.Shift += Math.Clamp(wanted - arrow.Shift, -most, most);
        arrow.Frame = GameTime.Frame;
        m_taken.Add(angle + wanted);
        var (sin, cos) = MathF.SinCos((angle + arrow.Shift) * MathF.PI / 180);
        return new Vector2(sin, cos);
    }

    /// <summary>The nearest direction that keeps its distance from those that are taken.</summary>
    /// <param name="side">On which side it stood before: it stays there while there is room, or two arrows would swap for ever.</param>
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

    /// <summary>Ships' names make room for another part of the screen; to be said in each frame.</summary>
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

    /// <summary>From -1 to 1 on the screen; what lies behind the camera comes out mirrored.</summary>
    public Vector3 TransformWorldToClipSpace(Vector3 world) => Project(world, m_3DWorldToClipSpace);

    public Vector3 TransformClipSpaceToHUD(Vector3 clip) => Project(clip, m_clipSpaceToHUDWorld);

    /// <summary>How large something is shown that far away: in full up to 15 units, at three quarters from 35 on.</summary>
    public static float ScaleAt(float distance) => MathF.Floor(100 - 25 * Math.Clamp((distance - 15) / 20, 0, 1)) / 100;

    /// <summary>
    /// Puts an arrow on the ellipse around the own ship, pointing to something that is out of the picture.
    /// </summary>
    /// <returns>False if it is in the picture.</returns>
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

    public static bool IsAhead(Vector3 place) => Camera.Main is { } camera && Vector3.Dot(place - camera.Transform.Position, camera.Transform.Forward) > 0;
}
