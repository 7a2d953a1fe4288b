using System.Numerics;

namespace Zorth.Engine;

/// <summary>The position, rotation and scale of an object. Coordinates are left-handed with y up; heading 0 looks along +z.</summary>
public class Transform : Component
{
    [Bound] private Vector3 m_at;
    [Bound] private Quaternion m_turn = Quaternion.Identity;
    [Bound] private Vector3 m_scale = Vector3.One;
    private Matrix4x4 m_world = Matrix4x4.Identity;
    private bool m_stale = true;

    /// <summary>Increases whenever the position in the world may have changed.</summary>
    internal int Version;

    public virtual Vector3 LocalPosition
    {
        get => m_at;
        set { if (m_at != value) { m_at = value; Touch(); } }
    }

    public Quaternion LocalRotation
    {
        get => m_turn;
        set { if (m_turn != value) { m_turn = value; Touch(); } }
    }

    public Vector3 LocalScale
    {
        get => m_scale;
        set { if (m_scale != value) { m_scale = value; Touch(); } }
    }

    /// <summary>Pitch, yaw and roll in degrees; a positive pitch looks down.</summary>
    public Vector3 LocalAngles
    {
        get => Angles.FromQuaternion(LocalRotation);
        set => LocalRotation = Angles.ToQuaternion(value);
    }

    public Vector3 WorldAngles
    {
        get => Angles.FromQuaternion(Rotation);
        set => Rotation = Angles.ToQuaternion(value);
    }

    public Transform? Parent => Object.Parent?.Transform;

    /// <summary>The matrix from this object's space to its parent's.</summary>
    public virtual Matrix4x4 LocalMatrix =>
        Matrix4x4.CreateScale(m_scale) * Matrix4x4.CreateFromQuaternion(m_turn) * Matrix4x4.CreateTranslation(LocalPosition);

    public Matrix4x4 WorldMatrix
    {
        get
        {
            if (m_stale)
            {
                m_world = LocalMatrix;
                if (Parent is { } parent)
                    m_world *= parent.WorldMatrix;
                m_stale = false;
            }
            return m_world;
        }
    }

    public Vector3 Position
    {
        get => WorldMatrix.Translation;
        set => LocalPosition = Parent is { } parent ? parent.ToLocal(value) : value;
    }

    public Quaternion Rotation
    {
        get => Parent is { } parent ? parent.Rotation * LocalRotation : LocalRotation;
        set => LocalRotation = Parent is { } parent ? Quaternion.Inverse(parent.Rotation) * value : value;
    }

    /// <summary>The scale in the world. Inexact if a parent is scaled unevenly and rotated.</summary>
    public Vector3 WorldScale => Parent is { } parent ? parent.WorldScale * LocalScale : LocalScale;

    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);
    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);

    public Vector3 ToWorld(Vector3 local) => Vector3.Transform(local, WorldMatrix);

    public Vector3 ToLocal(Vector3 world) =>
        Matrix4x4.Invert(WorldMatrix, out var inverse) ? Vector3.Transform(world, inverse) : Vector3.Zero;

    public Vector3 DirectionToLocal(Vector3 world) => Vector3.Transform(world, Quaternion.Inverse(Rotation));

    public void LookAt(Vector3 target, Vector3? up = null) => Rotation = Angles.Look(target - Position, up ?? Vector3.UnitY);

    /// <summary>Makes the world matrices of this object and all below it be computed again.</summary>
    internal void Touch()
    {
        Version++;
        if (m_stale)
            return;
        m_stale = true;
        if (!HasObject)
            return;
        var children = Object.ChildList;
        for (var i = 0; i < children.Count; i++)
            children[i].Transform.Touch();
    }

    internal void TouchAll()
    {
        m_stale = true;
        Version++;
        var children = Object.ChildList;
        for (var i = 0; i < children.Count; i++)
            children[i].Transform.TouchAll();
    }
}
