using System.Numerics;
using NetTopologySuite.Geometries;

namespace Zorth.Engine.Tests;

public class MapTests
{
    private static readonly string s_folder = Path.Combine(Content.Root, "maps");

    public static TheoryData<string> Names => [.. Directory.GetFiles(s_folder, "*.txt").Select(f => Path.GetFileNameWithoutExtension(f)).Order()];

    [Theory, MemberData(nameof(Names))]
    public void Maps_hold_together(string name)
    {
        var map = MapFile.Read(Path.Combine(s_folder, name + ".txt"));
        Assert.Equal(name, map.Name);
        Console.WriteLine($"{name}: {map.Islands.Length} islands, water {map.Water.Indices.Length / 3}, routes {map.Routes.Indices.Length / 3}, cover {map.Cover.Sum(c => c.Points.Length)}");
    }
}
