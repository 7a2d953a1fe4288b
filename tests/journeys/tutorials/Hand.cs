using System.Numerics;
using Zorth.Engine;

namespace Zorth.Journeys;

/// <summary>A player's hands: mouse and keys, and nothing else.</summary>
public sealed class Hand(Journey journey)
{
    private readonly HashSet<Key> m_held = [];

    /// <summary>Clicks where something is; whatever lies on top of it there gets the click.</summary>
    public void Click(SceneObject thing)
    {
        var at = Pointers.MiddleOf(thing);
        Input.TellMouse(at);
        journey.Loop.Step(2);
        Input.TellButton(MouseButton.Left, true);
        journey.Loop.Step(2);
        Input.TellButton(MouseButton.Left, false);
        journey.Loop.Step(2);
    }

    /// <summary>Drags something onto something else.</summary>
    public void Drag(SceneObject thing, SceneObject to)
    {
        var (from, target) = (Pointers.MiddleOf(thing), Pointers.MiddleOf(to));
        Input.TellMouse(from);
        journey.Loop.Step(2);
        Input.TellButton(MouseButton.Left, true);
        for (var i = 1; i <= 12; i++)
        {
            journey.Loop.Step();
            Input.TellMouse(Vector2.Lerp(from, target, i / 12f));
        }
        journey.Loop.Step(3);
        Input.TellButton(MouseButton.Left, false);
        journey.Loop.Step(2);
    }

    public void Write(string text)
    {
        Input.TellTyped(text);
        journey.Loop.Step(2);
    }

    /// <summary>Holds these keys and no others.</summary>
    public void Hold(params ReadOnlySpan<Key> keys)
    {
        foreach (var key in m_held.ToArray())
        {
            if (keys.Contains(key))
                continue;
            m_held.Remove(key);
            Input.TellKey(key, false);
        }
        foreach (var key in keys)
        {
            if (m_held.Add(key))
                Input.TellKey(key, true);
        }
    }
}
