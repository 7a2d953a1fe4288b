using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>Connects parts of the engine that must not refer to each other: passes functions of higher folders to lower ones.</summary>
internal static class Wiring
{
#pragma warning disable CA2255 // This must run before anything else of the engine, whether a test, a tool or the game uses it.
    [ModuleInitializer]
#pragma warning restore CA2255
    internal static void Connect()
    {
        Content.Register("templates", path => Templates.Load(path));
        Content.Register("sprites", SpriteTextures.Read);
        Scenes.Reader = TemplateScenes.Read;
        Placing.Woken = Layout.Woken;
        Placing.ChildrenChanged = Layout.ChildrenChanged;
        Placing.ParentChanged = Layout.ParentChanged;
        Placing.RectChanged = Layout.RectChanged;
    }
}
