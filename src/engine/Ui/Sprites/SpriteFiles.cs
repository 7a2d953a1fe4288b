/*
 * Turns a sprite path into a Sprite, from the XML under content/sprites or, if nothing there
 * matches, from the icon font or the model pictures. Read asks Find for the element, Find opens
 * candidate files through Open, and Make parses the element into a recipe. Open keeps its results
 * in one dictionary behind a lock, so threads may share it.
 */
using System.Numerics;
using System.Xml;
using System.Xml.Linq;

namespace Zorth.Engine;

/// <summary>Reads sprite recipes by their path: "ui/panel" is the file ui/panel.xml or the sprite "panel" in ui.xml.</summary>
internal static class SpriteFiles
{
    private static readonly Lock s_lock = new();
    private static readonly Dictionary<string, XElement?> s_files = [];

    public static Sprite? Read(string path)
    {
        if (Find(path) is { } element)
            return Make(path, element);
        var slash = path.IndexOf('/');
        // A path without a slash counts as an icon: "gear" gives ("icons", "gear"), while
        // "models/cannon" gives ("models", "cannon").
        var (folder, name) = slash < 0 ? ("icons", path) : (path[..slash], path[(slash + 1)..]);
        if (folder == "icons" && Fonts.Get(FontWeight.Icons).FindByName(name) != 0)
            return new Sprite(path, SpriteRecipe.Symbol(name));
        if (folder == "models" && ModelPictures.Has(name))
            return new Sprite(path, SpriteRecipe.Model(name));
        return null;
    }

    private static Sprite Make(string path, XElement element)
    {
        try
        {
            return new Sprite(path, SpriteRecipe.Parse(element)) { Pivot = element.Attribute("pivot") is { } pivot ? SpriteRecipe.Two(pivot.Value) : new Vector2(0.5f) };
        }
        catch (FormatException e)
        {
            throw new FormatException($"content/sprites, line {((IXmlLineInfo)element).LineNumber}: {e.Message}");
        }
    }

    private static XElement? Find(string path)
    {
        if (Open(path) is { Name.LocalName: "sprite" } own)
            return own;
        // The longest file path is tried first: "ui/hud/bar" is sought as "bar" in ui/hud.xml,
        // then as "hud/bar" in ui.xml.
        for (var slash = path.LastIndexOf('/'); slash > 0; slash = path.LastIndexOf('/', slash - 1))
        {
            var name = path[(slash + 1)..];
            if (Open(path[..slash])?.Elements("sprite").FirstOrDefault(e => e.Attribute("name")?.Value == name) is { } found)
                return found;
        }
        return null;
    }

    private static XElement? Open(string path)
    {
        lock (s_lock)
        {
            if (s_files.TryGetValue(path, out var known))
                return known;
            XElement? root = null;
            if (Content.FileAt("sprites", path + ".xml") is { } file)
            {
                try { root = Content.ReadXmlFile(file); }
                catch (XmlException e) { Log.Error($"content/sprites/{path}.xml({e.LineNumber}): {e.Message}"); }
            }
            // Null is stored too, so a missing or broken file isn't opened again and its error is
            // logged just once.
            return s_files[path] = root;
        }
    }

    /// <summary>The paths of all sprites, for checks.</summary>
    public static IEnumerable<string> AllPaths()
    {
        var folder = Path.Combine(Content.Root, "sprites");
        if (!Directory.Exists(folder))
            yield break;
        foreach (var file in Directory.EnumerateFiles(folder, "*.xml", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            // Forward slashes and the removed ".xml" give the same form of path that Read takes,
            // and so the same key in s_files.
            var path = Path.GetRelativePath(folder, file).Replace('\\', '/')[..^4];
            if (Open(path) is not { } root)
                continue;
            if (root.Name.LocalName == "sprite")
                yield return path;
            foreach (var sprite in root.Elements("sprite"))
                yield return path + "/" + sprite.Attribute("name")?.Value;
        }
    }
}
