using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>
/// An icon that can be dragged: it stays behind, greyed out, while a copy follows the pointer over everything else. In a
/// scroll view only a movement across its direction picks the icon up; any other scrolls.
/// </summary>
public sealed class Draggable : Behaviour, IPotentialDrag, IBeginDrag, IDrag, IEndDrag
{
    private const float MinAngle = 30;
    private const float CopyScale = 1.15f;
    private const string TopmostTag = "TopmostCanvas";

    public static ZorthEvent<Draggable> OnDragBegin = new();
    public static ZorthEvent<Draggable> OnDragEnd = new();

    [Bound] private float m_alphaOriginal = 0.5f;
    [Bound] private float m_alphaDragged = 0.5f;
    private SceneObject? m_draggingIcon;
    private RectTransform? m_draggingPlane;
    private ScrollView? m_scrollRect;

    /// <summary>The state of the object's own control group before the drag; null if it had none.</summary>
    private (float Opacity, bool TakesPointers)? m_groupBefore;
    private bool m_isPale;

    /// <summary>How many icons are being dragged.</summary>
    public static int CurrentlyDragging { get; set; }

    /// <summary>Set to leave the icon greyed out after the current drag.</summary>
    public bool KeepAlphaAfterDrag { get; set; }

    public SceneObject? Ancestor { get; set; }

    /// <summary>The opacity of the icon that stays behind.</summary>
    public float AlphaOriginal { get => m_alphaOriginal; set => m_alphaOriginal = value; }

    public float AlphaDragged { get => m_alphaDragged; set => m_alphaDragged = value; }

    public bool IsDragging() => m_draggingIcon != null;

    public SceneObject? DraggingIcon() => m_draggingIcon;

    /// <summary>Sets the icon's own opacity. While it is greyed out, that shows only afterwards.</summary>
    public void SetOpacity(float opacity)
    {
        if (m_isPale)
            m_groupBefore = (opacity, m_groupBefore?.TakesPointers ?? true);
        else
            Object.GetOrAdd<ControlGroup>().Opacity = opacity;
    }

    /// <summary>Greys the icon out and lets it ignore pointers.</summary>
    public void AddAlpha()
    {
        if (!m_isPale)
            m_groupBefore = Get<ControlGroup>() is { } own ? (own.Opacity, own.TakesPointers) : null;
        m_isPale = true;
        var group = Object.GetOrAdd<ControlGroup>();
        group.Opacity = m_alphaOriginal;
        group.TakesPointers = false;
    }

    /// <summary>Gives the icon the look back that it had before <see cref="AddAlpha"/>.</summary>
    public void RemoveAlpha()
    {
        m_isPale = false;
        if (Get<ControlGroup>() is not { } group)
            return;
        if (m_groupBefore is { } before)
            (group.Opacity, group.TakesPointers) = before;
        else
            group.Destroy();
    }

    public void ShowDragged(bool visible)
    {
        if (m_draggingIcon.IsAlive())
            m_draggingIcon.Active = visible;
    }

    public void DestroyAncestor() => Ancestor?.Destroy();

    public void ResumeAncestor() => Ancestor?.Get<ControlGroup>()?.Destroy();

    /// <summary>The component of the icon that is dragged with this pointer; null if no icon is dragged or it has no such component.</summary>
    public static T? GetDragged<T>(PointerEvent e) where T : class =>
        e.Dragged.IsAlive() && e.Dragged.TryGet<Draggable>(out var dragged) && dragged.IsDragging() ? e.Dragged.Get<T>() : null;

    public void OnPotentialDrag(PointerEvent e)
    {
        m_scrollRect = GetInParents<ScrollView>();
        if (m_scrollRect != null)
            PointerEvents.SendTo<IPotentialDrag>(m_scrollRect.Object, e, (view, data) => view.OnPotentialDrag(data));
    }

    private bool IsIconDrag(PointerEvent e)
    {
        if (m_scrollRect is not { } view || !view.Vertical && !view.Horizontal)
            return true;
        var moved = Vector2.Abs(e.Position - e.PressPosition);
        var offVertical = MathF.Atan2(moved.X, moved.Y) * (180 / MathF.PI);
        return view.Vertical && offVertical > MinAngle || view.Horizontal && 90 - offVertical > MinAngle;
    }

    public void OnBeginDrag(PointerEvent e)
    {
        if (IsDragging())
            return;
        if (IsIconDrag(e) && Scenes.FindTagged(TopmostTag) is { } topmost)
            PickUp(e, topmost);
        else if (m_scrollRect != null)
            PointerEvents.SendTo<IBeginDrag>(m_scrollRect.Object, e, (view, data) => view.OnBeginDrag(data));
        // The press is over: what was pressed must not take a click as well.
        PointerEvents.SendTo<IPointerRelease>(e.Pressed, e, (pressed, data) => pressed.OnPointerRelease(data));
        e.CancelClick();
    }

    private void PickUp(PointerEvent e, SceneObject topmost)
    {
        var size = Object.Rect.Size * CopyScale;
        var icon = Object.CopyDetached();
        if (icon.TryGet<Draggable>(out var second))
            second.Enabled = false;
        icon.SetParent(topmost);
        icon.Get<Draggable>()?.Destroy();
        icon.Rect.AnchorMin = icon.Rect.AnchorMax = new Vector2(0.5f);
        icon.Rect.SizeDelta = size;
        var group = icon.GetOrAdd<ControlGroup>();
        group.TakesPointers = false;
        group.Opacity = m_alphaDragged;
        AddAlpha();
        m_draggingIcon = icon;
        m_draggingPlane = topmost.Rect;
        SetDraggedPosition(e);
        m_scrollRect = null;
        CurrentlyDragging++;
        OnDragBegin.Invoke(this);
    }

    public void SetDraggedPosition(PointerEvent e)
    {
        if (!m_draggingIcon.IsAlive() || m_draggingPlane == null)
            return;
        if (!CanvasCameras.ToPlane(m_draggingPlane, e.Position, m_draggingPlane.GetInParents<Canvas>()?.Camera, out var world))
            return;
        m_draggingIcon.Transform.Position = world;
        m_draggingIcon.Transform.Rotation = m_draggingPlane.Rotation;
    }

    public void OnDrag(PointerEvent e)
    {
        if (m_scrollRect != null)
            PointerEvents.SendTo<IDrag>(m_scrollRect.Object, e, (view, data) => view.OnDrag(data));
        else
            SetDraggedPosition(e);
    }

    public void OnEndDrag(PointerEvent e)
    {
        if (m_scrollRect != null)
            PointerEvents.SendTo<IEndDrag>(m_scrollRect.Object, e, (view, data) => view.OnEndDrag(data));
        else
            EndDrag();
    }

    public void EndDrag()
    {
        if (m_draggingIcon == null)
            return;
        if (m_draggingIcon.IsAlive())
            m_draggingIcon.Destroy();
        m_draggingIcon = null;
        CurrentlyDragging--;
        OnDragEnd.Invoke(this);
        if (!KeepAlphaAfterDrag)
            RemoveAlpha();
        KeepAlphaAfterDrag = false;
    }

    protected override void OnDisable() => EndDrag();
}
