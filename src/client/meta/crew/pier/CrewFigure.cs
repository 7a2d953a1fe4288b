using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Meta.Crews;

/// <summary>A crew member in flesh and blood: breathes, blinks, follows the pointer with the eyes, walks, and jumps for joy. What only this one does is in the animation.</summary>
public sealed class CrewFigure : Behaviour
{
    private const float StepTime = 0.3f;
    private const float JumpTime = 0.9f;
    private const float BlinkTime = 0.13f;

    /// <summary>How far a head turns, in degrees.</summary>
    private static readonly Vector2 s_farthest = new(9, 22);

    [Bound] private List<SceneObject> m_heads = [];
    private readonly float m_ownBeat = Chance.Dice.NextSingle();
    private Vector3 m_from, m_to;
    private float m_way = 1;
    private float m_jump = JumpTime;
    private float m_untilBlink = 1 + 3 * Chance.Dice.NextSingle();
    private Vector2 m_look;

    /// <summary>Places the crew member without a step.</summary>
    public void StandAt(Vector3 place) => (m_from, m_to, m_way, Transform.LocalPosition) = (place, place, 1, place);

    public void StepTo(Vector3 place)
    {
        if (place != m_to)
            (m_from, m_to, m_way) = (Transform.LocalPosition with { Y = place.Y }, place, 0);
    }

    public void Jump() => m_jump = 0;

    protected override void OnUpdate()
    {
        m_way = Math.Min(1, m_way + GameTime.Delta / StepTime);
        m_jump = Math.Min(JumpTime, m_jump + GameTime.Delta);
        // Two hops, the second lower.
        var hop = m_jump >= JumpTime ? 0 : MathF.Abs(MathF.Sin(m_jump / JumpTime * MathF.Tau)) * 0.26f * (1 - m_jump / JumpTime);
        var eased = m_way * m_way * (3 - 2 * m_way);
        Transform.LocalPosition = Vector3.Lerp(m_from, m_to, eased) + new Vector3(0, hop + 0.05f * MathF.Sin(m_way * MathF.PI), 0);
        var breath = MathF.Sin((GameTime.SinceSceneLoad + m_ownBeat * 3) * (1.7f + 0.4f * m_ownBeat)) * 0.007f;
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
            // The pointer lies on a pane between the crew members and the eye.
            var aim = Transform.ToLocal(camera.ScreenToWorld(pointer, 1.6f)) - Transform.ToLocal(first.Transform.Position);
            const float degrees = 180 / MathF.PI;
            wanted = new Vector2(-MathF.Atan2(aim.Y, aim.Z) * degrees, MathF.Atan2(aim.X, aim.Z) * degrees);
        }
        wanted = Vector2.Clamp(wanted, -s_farthest, s_farthest);
        m_look += (wanted - m_look) * (1 - MathF.Exp(-GameTime.Delta * (4 + 3 * m_ownBeat)));
        foreach (var head in m_heads)
            head.Transform.LocalAngles = new Vector3(m_look, 0);
    }
}
