using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>Tells lower rooms of what stands above them, so that they needn't know it.</summary>
internal static class Wiring
{
#pragma warning disable CA2255 // It runs before anything else of the engine, whoever comes first: a test, a tool or the game.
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
