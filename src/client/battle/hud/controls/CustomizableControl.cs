/*
 * Edits the stored layout of one control, under preference keys that start with m_prefsName.
 * Refresh loads the stored values into the copy, the slider and the switch. In the other
 * direction, the handlers for dragging, scaling and switching change the copy and write to the
 * preferences at once, so there is no separate step to apply an edit. The layout at start is kept,
 * so that GetAnalyticArgs can tell what has changed.
 */
using System.Globalization;
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>The copy of a control in the layout editor. It can be dragged, has a slider for its size, and for some controls a switch that hides them.</summary>
public sealed class CustomizableControl : Behaviour, IBeginDrag, IDrag, IEndDrag, IPointerClick
{
    [Bound] private string m_prefsName = "";
    [Bound] private Slider m_scaleSlider = null!;
    [Bound] private Toggle? m_activeToggle;
    [Bound] private Label m_scaleSliderScale = null!;
    [Bound] private SceneObject m_boundingBox = null!;

    /// <summary>The part that is moved and hidden. It is a child, since this object must stay active.</summary>
    [Bound] private SceneObject m_copy = null!;
    [Bound] private float m_maxDefaultScale = 1.75f;
    /// <summary>
    /// From the copy's position to the point where it was grabbed, in world space. It is set when a
    /// drag begins and used until the next one.
    /// </summary>
    private Vector3 m_dragOffset;
    private ControlLayout m_old;

    protected override void OnStart()
    {
        m_boundingBox.Active = false;
        m_scaleSlider.Changed.Add(OnScaleChange);
        m_activeToggle?.Changed.Add(SetControlActive);
        Refresh();
        m_old = ControlLayout.Stored(m_prefsName, m_maxDefaultScale);
    }

    public void Refresh()
    {
        var (position, scale) = ControlLayout.Stored(m_prefsName, m_maxDefaultScale);
        // Caps the skill bar at the same height as in battle: a copy 800 high gets a scale of at
        // most 1100 / 800 = 1.375.
        if (m_prefsName == ControlLayout.Skills)
            scale = MathF.Min(scale, CustomizedControl.TallestSkills / m_copy.Rect.Height);
        Show(position, scale);
        m_scaleSlider.Value = scale;
        if (m_activeToggle == null)
            return;
        // The copy follows IsOff, but the switch shows only the player's own stored choice.
        // Controls without a switch have returned above.
        m_copy.Active = !ControlLayout.IsOff(m_prefsName);
        var on = !ZorthPrefs.GetBool(m_prefsName + ".disabled");
        m_activeToggle.Value = on;
        m_scaleSlider.Interactable = on;
        m_scaleSlider.Object.Parent!.Active = !ControlLayout.IsDisallowed(m_prefsName);
    }

    private void Show(Vector2 position, float scale)
    {
        ControlLayout.Place(m_copy, position, scale);
        m_scaleSliderScale.SetText(() => scale.ToString("0.00", StringUtils.Culture));
    }

    public void OnScaleChange(float scale)
    {
        // The position comes from the preferences, where OnDrag keeps it up to date, so resizing
        // doesn't move the control.
        Show(ControlLayout.Stored(m_prefsName, m_maxDefaultScale).Position, scale);
        ZorthPrefs.SetFloat(m_prefsName + ".scale", scale);
    }

    public void SetControlActive(bool value)
    {
        m_scaleSlider.Interactable = value;
        m_copy.Active = value;
        ZorthPrefs.SetBool(m_prefsName + ".disabled", !value);
    }

    private bool ToParent(PointerEvent e, Vector2 screen, out Vector3 point)
    {
        point = default;
        return m_copy.Parent?.Transform is RectTransform parent && CanvasCameras.ToPlane(parent, screen, e.PressCamera, out point);
    }

    public void OnBeginDrag(PointerEvent e)
    {
        m_boundingBox.Active = true;
        // Measures from where the pointer was pressed, not from where it is now, so that the copy
        // doesn't jump by the way already moved before the drag began.
        if (ToParent(e, e.PressPosition, out var point))
            m_dragOffset = point - m_copy.Transform.Position;
        Object.MoveLast();
    }

    public void OnDrag(PointerEvent e)
    {
        if (!ToParent(e, e.Position, out var point))
            return;
        m_copy.Transform.Position = point - m_dragOffset;
        ControlLayout.Place(m_copy, m_copy.Rect.AnchoredPosition, m_copy.Transform.LocalScale.X);
        // Read back after Place, so that the stored position is the one that Place left, not the
        // raw one under the pointer.
        var position = m_copy.Rect.AnchoredPosition;
        ZorthPrefs.SetFloat(m_prefsName + ".position.x", position.X);
        ZorthPrefs.SetFloat(m_prefsName + ".position.y", position.Y);
    }

    public void OnEndDrag(PointerEvent e) => m_boundingBox.Active = false;

    /// <summary>Passes a click on to the button below the copy, if there is one.</summary>
    public void OnPointerClick(PointerEvent e)
    {
        if (e.IsDragging)
            return;
        var group = m_copy.GetOrAdd<ControlGroup>();
        // The copy lies over the button, so it must let pointers through while ObjectAt searches,
        // or the search could find the copy itself. Afterwards it takes them again, which dragging
        // needs.
        group.TakesPointers = false;
        PointerEvents.Forward<IPointerClick>(Pointers.ObjectAt(e.Position), e, static (h, e) => h.OnPointerClick(e));
        group.TakesPointers = true;
    }

    public void ResetDefaults()
    {
        foreach (var part in new[] { ".position.x", ".position.y", ".scale", ".disabled" })
            ZorthPrefs.DeleteKey(m_prefsName + part);
        Refresh();
    }

    /// <summary>The values that have changed since the editor was opened, for statistics.</summary>
    public Dictionary<string, string> GetAnalyticArgs()
    {
        var now = ControlLayout.Stored(m_prefsName, m_maxDefaultScale);
        var changes = new Dictionary<string, string>();
        void Compare(string part, float before, float after)
        {
            // Ignores tiny differences: a scale that goes from 1 to 1.004 isn't reported, but one
            // that goes to 1.01 is.
            if (MathF.Abs(after - before) > 0.005f)
                changes[m_prefsName + part] = after.ToString(CultureInfo.InvariantCulture);
        }
        Compare(".position.x", m_old.Position.X, now.Position.X);
        Compare(".position.y", m_old.Position.Y, now.Position.Y);
        Compare(".scale", m_old.Scale, now.Scale);
        return changes;
    }
}
