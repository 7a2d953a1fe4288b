using Zorth.Engine;

namespace Zorth.DevTools;

/// <summary>The developers' console, for a game that was started with --developer: the key left of the 1 shows and hides it.</summary>
public sealed class DebugFeatures : SingletonPersistentBehaviour<DebugFeatures>
{
    [Bound] private SceneObject m_debugConsole = null!;

    public static void Open()
    {
        DeveloperMode.IsOn = true;
        var made = Content.Load<SceneObject>("devtools/DebugFeatures")!.CopyDetached("DebugFeatures");
        made.Active = true;
        Scenes.Add(made);
    }

    public static void ShowDebugConsole(bool show) => Instance?.m_debugConsole.Active = show;

    protected override void OnUpdate()
    {
        if (Input.WasPressed(Key.Grave) || Input.WasPressed(Key.Backslash))
            m_debugConsole.Active = !m_debugConsole.Active;
    }
}
