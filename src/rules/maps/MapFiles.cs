using System.Collections.Concurrent;
using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>The map files of the content folder by name, each read once; client and practice server share them, since nobody changes one.</summary>
public static class MapFiles
{
    private static readonly ConcurrentDictionary<string, MapFile?> s_known = new();

    /// <summary>Null if there is none of that name.</summary>
    public static MapFile? Load(string name) => s_known.GetOrAdd(name, static name =>
        Content.FileAt("maps", name + ".txt") is { } path ? MapFile.Read(path) : null);
}
