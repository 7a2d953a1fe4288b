using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// Lets keys operate a control that is made for pointers. While keys are held, a simulated finger presses the control: one key presses it at a point, four others drag
/// the finger from there.
/// </summary>
public sealed class KeyFinger : Behaviour
{
    private static int s_nextId = Pointers.FirstLentId;

    [Bound] private Vector2 m_at = new(0.5f);
    [Bound] private float m_reach = 0.35f;
    [Bound] private Key m_press;
    [Bound] private Key m_up;
    [Bound] private Key m_down;
    [Bound] private Key m_left;
    [Bound] private Key m_right;
    private readonly int m_id = s_nextId++;
    private bool m_isDown;

    /// <summary>The point that the finger presses, as a share of the control's rectangle.</summary>
    public Vector2 At { get => m_at; set => m_at = value; }

    /// <summary>Whether the keys for up and down are held together, and not just none of them.</summary>
    public bool HoldsUpAndDown { get; private set; }

    /// <summary>How far the keys drag the finger, as a share of the control's height.</summary>
    public float Reach { get => m_reach; set => m_reach = value; }

    public void SetKeys(Key press = Key.None, Key up = Key.None, Key down = Key.None, Key left = Key.None, Key right = Key.None) =>
        (m_press, m_up, m_down, m_left, m_right) = (press, up, down, left, right);

    private static float Held(Key key) => key != Key.None && Input.IsDown(key) ? 1 : 0;

    protected internal override void OnUpdate()
    {
        var direction = new Vector2(Held(m_right) - Held(m_left), Held(m_up) - Held(m_down));
        var held = Held(m_press) + Held(m_up) + Held(m_down) + Held(m_left) + Held(m_right) > 0;
        HoldsUpAndDown = Held(m_up) * Held(m_down) > 0;
        if (!held)
        {
            LetGo();
            return;
        }
        if (direction != Vector2.Zero)
            direction = Vector2.Normalize(direction);
        var rect = Object.Rect.Rect;
        var start = ScreenPoint(rect.Min + rect.Size * m_at);
        if (!m_isDown)
            Pointers.PressByKey(m_id, Object, start);
        else
            Pointers.Move(m_id, ScreenPoint(rect.Min + rect.Size * m_at + direction * m_reach * rect.Height));
        m_isDown = true;
    }

    private Vector2 ScreenPoint(Vector2 local) => CanvasCameras.ToScreen(Transform.ToWorld(new Vector3(local, 0)), GetInParents<Canvas>()?.Camera);

    private void LetGo()
    {
        if (m_isDown)
            Pointers.Release(m_id);
        m_isDown = false;
    }

    protected internal override void OnDisable() => LetGo();
}
