/*
 * Stacks widgets down a panel for the scenes built on it. Show is sealed so that the panel and the
 * first offset are ready before Play runs, and Play calls Put for each widget.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>A panel with one kind of widget on it.</summary>
public abstract class WidgetScene : TestScene
{
    private SceneObject m_panel = null!;
    private float m_next;

    protected sealed override void Show()
    {
        m_panel = Add("ui/panel");
        m_panel.Rect.SizeDelta = new Vector2(1100, 1000);
        m_next = -50;
        Play();
    }

    protected abstract void Play();

    /// <summary>A widget below the last one.</summary>
    protected SceneObject Put(string widget, string name, Vector2? size = null, Action<SceneObject>? fill = null)
    {
        var made = Content.Load<SceneObject>("ui/" + widget)!.CopyDetached(name);
        // Runs while the copy is still detached, before it joins the panel.
        fill?.Invoke(made);
        made.SetParent(m_panel);
        (made.Rect.AnchorMin, made.Rect.AnchorMax, made.Rect.Pivot) = (new Vector2(0.5f, 1), new Vector2(0.5f, 1), new Vector2(0.5f, 1));
        if (size is { } given)
            made.Rect.SizeDelta = given;
        made.Rect.AnchoredPosition = new Vector2(0, m_next);
        // Offsets count down from the panel's top: a first widget 300 high sits at -50 and the
        // next at -390.
        m_next -= made.Rect.SizeDelta.Y + 40;
        return made;
    }
}
