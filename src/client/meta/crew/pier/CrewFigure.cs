using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Meta.Crews;

/// <summary>Animates the model of a crew member: it breathes, blinks, turns its head to the mouse pointer, walks and jumps. Movements of a single member are in its own animation.</summary>
public sealed class CrewFigure : Behaviour
{
    private const float StepTime = 0.3f;
    private const float JumpTime = 0.9f;
    private const float BlinkTime = 0.13f;

    /// <summary>The largest angles by which the head turns up or down and to the side, in degrees.</summary>
    private static readonly Vector2 s_maxAngles = new(9, 22);

    [Bound] private List<SceneObject> m_heads = [];
    /// <summary>A random number from 0 to 1, so that not all move in the same rhythm.</summary>
    private readonly float m_rhythm = Chance.Dice.NextSingle();
    private Vector3 m_from, m_to;
    /// <summary>How much of the way to the new place is done, from 0 to 1.</summary>
    private float m_progress = 1;
    private float m_jump = JumpTime;
    private float m_untilBlink = 1 + 3 * Chance.Dice.NextSingle();
    private Vector2 m_look;

    /// <summary>Places the crew member without an animation.</summary>
    public void StandAt(Vector3 place) => (m_from, m_to, m_progress, Transform.LocalPosition) = (place, place, 1, place);

    /// <summary>Lets the crew member walk to a place.</summary>
    public void StepTo(Vector3 place)
    {
        if (place != m_to)
            (m_from, m_to, m_progress) = (Transform.LocalPosition with { Y = place.Y }, place, 0);
    }

    public void Jump() => m_jump = 0;

    protected override void OnUpdate()
    {
        m_progress = Math.Min(1, m_progress + GameTime.Delta / StepTime);
        m_jump = Math.Min(JumpTime, m_jump + GameTime.Delta);
        // Two jumps, the second one lower.
        var hop = m_jump >= JumpTime ? 0 : MathF.Abs(MathF.Sin(m_jump / JumpTime * MathF.Tau)) * 0.26f * (1 - m_jump / JumpTime);
        var eased = m_progress * m_progress * (3 - 2 * m_progress);
        Transform.LocalPosition = Vector3.Lerp(m_from, m_to, eased) + new Vector3(0, hop + 0.05f * MathF.Sin(m_progress * MathF.PI), 0);
        var breath = MathF.Sin((GameTime.SinceSceneLoad + m_rhythm * 3) * (1.7f + 0.4f * m_rhythm)) * 0.007f;
        Transform.LocalScale = new Vector3(1 - breath / 2, 1 + breath, 1 - breath / 2);
        Blink();
        Look();
    }

    private void Blink()
    {
        m_untilBlink -= GameTime.Delta;
        if (m_untilBlink < 0)
            m_untilBlink = 2 + 4 * Chance.Dice.NextSingle();
        foreach (var head in m_heads)
        {
            if (head.Find("Lids") is { } lids)
                lids.Active = m_untilBlink < BlinkTime;
        }
    }

    private void Look()
    {
        var wanted = Vector2.Zero;
        if (Camera.Main is { } camera && Input.MousePosition is { X: >= 0, Y: >= 0 } pointer && m_heads is [var first, ..])
        {
            // The point to look at is 1.6 in front of the camera, at the mouse pointer.
            var aim = Transform.ToLocal(camera.ScreenToWorld(pointer, 1.6f)) - Transform.ToLocal(first.Transform.Position);
            const float degrees = 180 / MathF.PI;
            wanted = new Vector2(-MathF.Atan2(aim.Y, aim.Z) * degrees, MathF.Atan2(aim.X, aim.Z) * degrees);
        }
        wanted = Vector2.Clamp(wanted, -s_maxAngles, s_maxAngles);
        m_look += (wanted - m_look) * (1 - MathF.Exp(-GameTime.Delta * (4 + 3 * m_rhythm)));
        foreach (var head in m_heads)
            head.Transform.LocalAngles = new Vector3(m_look, 0);
    }
}
