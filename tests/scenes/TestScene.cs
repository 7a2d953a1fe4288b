using System.Numerics;
using Zorth.Client.Accounts;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>
/// One screen, dialog, widget or effect with sample data, and named steps that play with it. The scenes browser shows them to the eye, one step a click;
/// the tests do the same steps without a window.
/// </summary>
public abstract class TestScene
{
    internal sealed record Step(string Name, Action Run, float Seconds);

    private const int Finger = 900;

    internal readonly List<Step> Steps = [];

    /// <summary>Covers the screen; what <see cref="Show"/> builds usually goes below it.</summary>
    protected SceneObject Canvas { get; private set; } = null!;

    /// <summary>Builds the scene and tells its steps.</summary>
    protected abstract void Show();

    /// <summary>Something to do, and how many seconds to give it. What it expects it asserts: in the window a failure is shown, in the tests it fails.</summary>
    protected void Then(string name, Action run, float seconds = 0.3f) => Steps.Add(new Step(name, run, seconds));

    private SceneObject[] m_rootsBefore = [];

    internal void Open()
    {
        m_rootsBefore = [.. Engine.Scenes.Current.Roots];
        Canvas = new SceneObject("Canvas", true);
        Canvas.AddComponent<Canvas>();
        Engine.Scenes.Add(Canvas);
        // Nobody has played before.
        Account.Begin();
        Show();
    }

    /// <summary>False while something is still being built that a picture should show.</summary>
    internal virtual bool IsReady => true;

    /// <summary>Whether it shows texts of the game, which must be readable in every language.</summary>
    internal virtual bool HasTexts => false;

    /// <summary>Parts of the tree whose texts are meant to look as they do.</summary>
    internal virtual string[] MeantSo => [];

    /// <summary>Destroys all that the scene has brought, dialogs included, so that the next one begins with nothing of it.</summary>
    internal virtual void Close()
    {
        foreach (var root in Engine.Scenes.Current.Roots.Except(m_rootsBefore).ToArray())
            root.Destroy();
    }

    /// <summary>A copy of a template on the canvas.</summary>
    protected SceneObject Add(string template, SceneObject? parent = null)
    {
        var made = Content.Load<SceneObject>(template) ?? throw new FileNotFoundException($"There is no template \"{template}\"");
        return made.Copy(parent ?? Canvas, made.Name);
    }

    /// <summary>The object at a path below the canvas.</summary>
    protected SceneObject Find(string path) => Canvas.Find(path) ?? throw new InvalidOperationException($"There is no \"{path}\"");

    protected T Find<T>(string path) where T : class => Find(path).Require<T>();

    /// <summary>Taps an object in its middle, as a finger would: nothing happens if something covers it.</summary>
    protected static void Tap(SceneObject o)
    {
        Pointers.Press(Finger, o, Pointers.MiddleOf(o));
        Pointers.Release(Finger);
    }

    protected void Tap(string path) => Tap(Find(path));

    protected static void Press(SceneObject o) => Pointers.Press(Finger, o, Pointers.MiddleOf(o));

    /// <summary>Moves the finger that presses, by canvas units.</summary>
    protected static void DragBy(SceneObject o, Vector2 units) => Pointers.Move(Finger, Pointers.MiddleOf(o) + units * (o.GetInParents<Canvas>()?.PixelsPerUnit ?? 1));

    protected static void Release() => Pointers.Release(Finger);
}
