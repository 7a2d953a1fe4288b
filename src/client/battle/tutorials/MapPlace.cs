using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Rules.Maps;

namespace Zorth.Client.Battle.Tutorials;

/// <summary>Moves its object to the position and heading of a named node in the map's file.</summary>
public sealed class MapPlace : Behaviour
{
    [Bound] private string m_node = "";

    protected override void OnCreate()
    {
        foreach (var node in Nodes(m_node).Take(1))
        {
            Transform.Position = node.Place;
            Transform.LocalAngles = new Vector3(0, node.Heading, 0);
        }
    }

    /// <summary>All nodes of the current map that have a name, in the order of the file.</summary>
    public static IEnumerable<MapNode> Nodes(string name) =>
        (PlayedMap.MapData is { } map ? MapFiles.Load(map.FileName)?.Nodes : null)?.Where(node => node.Name == name) ?? [];
}
