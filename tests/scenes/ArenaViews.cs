/*
 * Builds a posed view of each map and hands it to Then as a step, with the harbour last if there
 * is a ground to hide. Build replaces the world in m_world, sets PlayedMap and loads the scenery;
 * Open and OpenHarbour then add ships and a camera to that world. Show hides the scene's ground
 * and Close brings it back.
 */
using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Rules.Maps;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>Each arena as its loading picture shows it: content/loading is made from this scene at 1600x900.</summary>
public sealed class ArenaViews : TestScene
{
    private static readonly string[] s_ships = ["Shooter", "Defender", "Speeder", "Fixer", "Reaper"];

    private SceneObject? m_world;
    private SceneObject? m_ground;

    internal override bool IsReady
    {
        get
        {
            // Until a view has been built there is nothing to wait for.
            if (m_world?.GetInChildren<MapWorld>() is not { } world)
                return true;
            world.Sky.Finish();
            return world.IsReady;
        }
    }

    internal override void Close()
    {
        // The world is still null if no view was opened.
        m_world?.Destroy();
        if (m_ground != null)
            m_ground.Active = true;
        base.Close();
    }

    protected override void Show()
    {
        m_ground = Engine.Scenes.FindNamed("Ground");
        if (m_ground != null)
            m_ground.Active = false;
        // The harbour has a view of its own. Ordinal order doesn't change with the machine's
        // culture.
        var arenas = Directory.EnumerateFiles(Path.Combine(Content.Root, "maps"), "*.txt").Select(f => Path.GetFileNameWithoutExtension(f)!).Where(n => n != "harbour").Order(StringComparer.Ordinal);
        // Where nobody looks one will do.
        foreach (var name in arenas.Take(m_ground == null ? 1 : int.MaxValue))
            Then(name, () => Open(name), 0.2f);
        if (m_ground != null)
            Then("harbour", OpenHarbour, 0.2f);
    }

    /// <summary>As the captain sees it who comes home.</summary>
    private void OpenHarbour()
    {
        var map = Build("harbour");
        // First throws if the map has no node of that name.
        MapNode Node(string name) => map.Nodes.First(n => n.Name == name);
        var ship = Content.Load<SceneObject>("ships/Shooter")!.CopyDetached();
        (ship.Transform.LocalPosition, ship.Transform.LocalAngles) = (Node("Own").Place, new Vector3(0, Node("Own").Heading, 0));
        ship.SetParent(m_world!);
        var camera = AddCamera(Node("Camera").Place, Node("Look").Place);
        camera.FieldOfView = 34;
    }

    private Camera AddCamera(Vector3 place, Vector3 lookAt)
    {
        var camera = new SceneObject("Camera") { Tag = "MainCamera" };
        camera.AddComponent<Camera>(c => c.Background = Colour.Parse("#2180DB"));
        camera.SetParent(m_world!);
        camera.Transform.Position = place;
        camera.Transform.LookAt(lookAt);
        return camera.Require<Camera>();
    }

    private MapFile Build(string name)
    {
        // m_world holds one world at a time, so the last view's must go before it is overwritten.
        m_world?.DestroyNow();
        var map = MapFiles.Load(name)!;
        // Both are set before the scenery is loaded and added, so that it can't meet the last
        // map's data.
        PlayedMap.MapData = new MapRow { FileName = name, Type = Data.MapType.Type.ARENA };
        PlayedMap.CurrentMap = new Proto.LoadMap { wave_amplitude_mul = map.Waves.Height };
        m_world = new SceneObject("World");
        var scenery = Content.Load<SceneObject>("maps/sea")!.CopyDetached();
        scenery.Require<MapWorld>().Map = name;
        scenery.SetParent(m_world);
        Engine.Scenes.Add(m_world);
        return map;
    }

    private void Open(string name)
    {
        var map = Build(name);

        // A fleet leaves its berths, seen from abaft, with the arena before it.
        var start = map.Starts[0]!.Value;
        // The heading is in degrees from +Z towards +X: 0 gives (0, 0, 1) and 90 gives (1, 0, 0).
        var ahead = new Vector3(MathF.Sin(start.Heading * MathF.PI / 180), 0, MathF.Cos(start.Heading * MathF.PI / 180));
        // A quarter turn from ahead: (1, 0, 0) at heading 0.
        var right = new Vector3(ahead.Z, 0, -ahead.X);
        var first = new Vector3(start.SpawnPoint(0).X, 0, start.SpawnPoint(0).Y);
        for (var i = 0; i < s_ships.Length; i++)
        {
            var ship = Content.Load<SceneObject>("ships/" + s_ships[i])!.CopyDetached();
            // A widening zigzag: the second ship is 2.2 ahead and 1.7 to the left, the third 4.4
            // ahead and 2.4 to the right.
            ship.Transform.LocalPosition = first + ahead * (i * 2.2f) + right * ((i % 2 == 0 ? 1 : -1) * (1 + i * 0.7f));
            ship.Transform.LocalAngles = new Vector3(0, start.Heading + (i % 2 == 0 ? 6 : -9), 0);
            ship.SetParent(m_world);
        }
        // Five behind the first berth, a little to the left and three up, looking at the water
        // twelve ahead.
        AddCamera(first - ahead * 5 - right * 1.6f + new Vector3(0, 3, 0), first + ahead * 12 + right * 1.2f);
    }
}
