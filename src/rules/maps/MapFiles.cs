using Zorth.Engine;

namespace Zorth.Rules.Maps;

/// <summary>The map files of the content folder by name, each read once; client and practice server share them, since nobody changes one.</summary>
public static class MapFiles
{
    /// <summary>The map with a name; null if there is none.</summary>
    public static MapFile? Load(string name) => MapFile.Load(name);
}
