using System.Numerics;
using Zorth.Engine;

namespace Zorth.Game;

/// <summary>A ship that sails in circles and rides the waves: for the demonstration and for looking at models.</summary>
public sealed class ShowShip : Behaviour
{
    [Bound] private float m_speed = 2;
    [Bound] private float m_turning;
    [Bound] private float m_heading;
    private Vector2 m_at;

    public float Speed { get => m_speed; set => m_speed = value; }

    /// <summary>How fast it turns to starboard, in radians a second.</summary>
    public float Turning { get => m_turning; set => m_turning = value; }

    public float Heading { get => m_heading; set => m_heading = value; }

    public Vector2 At { get => m_at; set => m_at = value; }

    protected override void OnUpdate()
    {
        Sail(GameTime.Delta);
        Ride();
    }

    /// <summary>Moves the ship on along its circle; negative seconds move it back.</summary>
    public void Sail(float seconds)
    {
        var before = m_heading;
        m_heading += m_turning * seconds;
        // Along the chord, which points half-distance between both headings.
        var distance = m_speed * seconds * (m_turning == 0 ? 1 : MathF.Sin(m_turning * seconds / 2) / (m_turning * seconds / 2));
        var middle = (before + m_heading) / 2;
        if (seconds != 0)
            m_at += new Vector2(MathF.Sin(middle), MathF.Cos(middle)) * distance;
    }

    /// <summary>Puts the ship at the height of the waves. It leans with them by a little more than half, and its bow rises with the speed.</summary>
    public void Ride()
    {
        var wave = SeaSurface.Current?.Heights.At(m_at.X, m_at.Y) ?? new Vector4(0, 1, 0, 0);
        Transform.Position = new Vector3(m_at.X, wave.W, m_at.Y);
        var up = Vector3.Normalize(Vector3.Lerp(Vector3.UnitY, new Vector3(wave.X, wave.Y, wave.Z), 0.6f));
        var ahead = new Vector3(MathF.Sin(m_heading), 0.012f * m_speed, MathF.Cos(m_heading));
        ahead -= up * (Vector3.Dot(ahead, up) - 0.012f * m_speed);
        Transform.LookAt(Transform.Position + ahead, up);
    }
}
