using System.Collections;
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Applies the player's layout to a control of the battle's screen: its position, its size, and whether it is hidden.</summary>
public sealed class CustomizedControl : Behaviour
{
    /// <summary>The greatest height of the skill bar, whatever the player's scale.</summary>
    internal const float TallestSkills = 1100;

    [Bound] private string m_prefsName = "";
    [Bound] private float m_maxDefaultScale = 1.75f;

    /// <summary>The share of the remaining way that the control moves back in each fixed step.</summary>
    [Bound] private float m_recenteringSpeed = 0.3f;
    private Routine? m_recentering;
    private bool m_wasHiddenHere;
    private Vector2 m_home, m_room;

    protected override void OnEnable() => Refresh();

    protected override void OnRectChanged() => Refresh();

    protected override void OnUpdate()
    {
        if (Room != m_room)
            Refresh();
    }

    /// <summary>The size of the parent, which changes with the window.</summary>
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
            m_wasHiddenHere |= Object.Active;
            Object.Active = false;
        }
        else if (m_wasHiddenHere)
        {
            m_wasHiddenHere = false;
            Object.Active = true;
        }
    }

    /// <summary>Moves the control smoothly back to its position in the layout.</summary>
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
