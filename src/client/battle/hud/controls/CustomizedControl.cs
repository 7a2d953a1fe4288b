using System.Collections;
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Puts a control where the player wants it, as large as the player wants it, or away.</summary>
public sealed class CustomizedControl : Behaviour
{
    /// <summary>The skill bar never grows taller than this.</summary>
    internal const float TallestSkills = 1100;

    [Bound] private string m_prefsName = "";
    [Bound] private float m_maxDefaultScale = 1.75f;

    /// <summary>The share of the way home that the control glides in a step of the physics.</summary>
    [Bound] private float m_recenteringSpeed = 0.3f;
    private Routine? m_recentering;
    private bool m_taken;
    private Vector2 m_home, m_room;

    protected override void OnEnable() => Refresh();

    protected override void OnRectChanged() => Refresh();

    protected override void OnUpdate()
    {
        if (Room != m_room)
            Refresh();
    }

    /// <summary>It follows the window's shape.</summary>
    private Vector2 Room => Object.Parent?.Transform is RectTransform parent ? parent.Size : default;

    public void Refresh()
    {
        StopRecentering();
        var (position, scale) = ControlLayout.Stored(m_prefsName, m_maxDefaultScale);
        if (m_prefsName == ControlLayout.Skills)
            scale = MathF.Min(scale, TallestSkills / Object.Rect.Height);
        ControlLayout.Place(Object, position, scale);
        (m_home, m_room) = (Object.Rect.AnchoredPosition, Room);
        if (ControlLayout.IsOff(m_prefsName))
        {
            m_taken |= Object.Active;
            Object.Active = false;
        }
        else if (m_taken)
        {
            m_taken = false;
            Object.Active = true;
        }
    }

    /// <summary>Glides back to the control's place.</summary>
    public void StartRecentering()
    {
        StopRecentering();
        if (Object.ActiveInScene)
            m_recentering = StartRoutine(Recenter());
    }

    public void StopRecentering()
    {
        m_recentering?.Stop();
        m_recentering = null;
    }

    private IEnumerator Recenter()
    {
        while (Vector2.DistanceSquared(Object.Rect.AnchoredPosition, m_home) > 0.1f)
        {
            Object.Rect.AnchoredPosition = Vector2.Lerp(Object.Rect.AnchoredPosition, m_home, m_recenteringSpeed);
            yield return Wait.FixedStep;
        }
        Object.Rect.AnchoredPosition = m_home;
    }
}
