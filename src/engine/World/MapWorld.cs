using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// Builds the world of a map file: sea, sky, sun, land, buoys, colliders, and an object for each of the map's nodes.
/// The land is built on other threads and appears when it is ready.
/// </summary>
public sealed class MapWorld : Behaviour
{
    /// <summary>The land of a map, and the data about its shadows on the sea, while they are being built.</summary>
    private sealed record Built(Task<MapPiece[]> Pieces, Task<SeenLand?> Seen);

    private static readonly Dictionary<(string Map, bool IsTurned), Built> s_built = [];

    [Bound] private string m_map = "";
    private Light? m_sun;
    [Bound] private bool m_buoys = true;
    [Bound] private int m_wallLayer;
    private Task<MapPiece[]>? m_pieces;
    private Task<MapGrid>? m_distance;
    private Task<SeenLand?>? m_seen;
    private SceneObject m_land = null!;

    /// <summary>The name of the map; that of the scene unless it is set.</summary>
    public string Map { get => m_map != "" ? m_map : Scenes.ActiveName; set => m_map = value; }

    /// <summary>The map to build: the file with the name in <see cref="Map"/>, unless another one is set before this is activated.</summary>
    public MapFile? File { get; set; }

    /// <summary>Whether the sun is on the other side. So players who start on the right also see sunlit coasts. Set it before this is activated.</summary>
    public bool IsSunTurned { get; set; }

    /// <summary>The land as shots and shadows meet it; null until it is built, without a window, and in harbours.</summary>
    public SeenLand? Land { get; private set; }

    /// <summary>The world of the current scene.</summary>
    public static MapWorld? Current { get; private set; }

    public SeaSurface Sea { get; private set; } = null!;

    public Sky Sky { get; private set; } = null!;

    public Light Sun => m_sun!;

    /// <summary>Whether all of the land has been built.</summary>
    public bool IsReady => File == null || m_pieces == null && m_distance == null && m_seen == null;

    protected internal override void OnEnable() => Current = this;

    protected internal override void OnDisable()
    {
        if (Current == this)
            Current = null;
    }

    protected internal override void OnCreate()
    {
        try
        {
            File ??= MapFile.Load(Map);
            if (File == null)
                Log.Error($"{Object.Path}: there is no map \"{Map}\"");
        }
        catch (RecipeException e)
        {
            // Without the file there is still the sea.
            Log.Error(e.Message);
        }
        var light = File?.Light ?? "day";
        Sea = Object.GetInChildren<SeaSurface>(true) ?? Add("Sea").AddComponent<SeaSurface>(s => s.Calm = File is { Waves.Height: < 0.1f } ? 1 : 0);
        Sky = Object.GetInChildren<Sky>(true) ?? Add("Sky").AddComponent<Sky>();
        Sky.Light = light;
        var day = Daylight.Named(light);
        m_sun ??= Object.GetInChildren<Light>(true) ?? Add("Sun").AddComponent<Light>();
        m_sun.Use(day with { ToSun = ToSun(day, IsSunTurned) });
        Fog.Reset();
        Storm.Reset();
        (Fog.Colour, Fog.Density) = (day.Haze, day.Thickness);
        m_land = Add("Land");
        if (File is not { } map)
            return;
        foreach (var node in map.Nodes)
        {
            var place = Add(node.Name);
            place.Transform.LocalPosition = node.Place;
            place.Transform.LocalAngles = new Vector3(0, node.Heading, 0);
            if (node.Name == "Gulls")
                place.AddComponent<Gulls>();
        }
        if (m_buoys)
            AddBuoys(map);
        if (map.Modes.Length > 0)
            AddDecoration(map);
        AddWalls(map);
        m_distance = Task.Run(() => map.LandDistance);
        if (!Gpu.IsReady)
            return;
        (m_pieces, m_seen) = Build(map, IsSunTurned);
    }

    /// <summary>Begins to paint the textures that all maps need, so that the first frame doesn't wait for them.</summary>
    public static void PaintAhead()
    {
        if (!Gpu.IsReady)
            return;
        Task.Run(() => SeaTextures.Ripples.UploadAhead());
        Task.Run(() => EffectPictures.Texture.UploadAhead());
        Task.Run(() => LandTexture.Picture.UploadAhead());
    }

    /// <summary>Begins to build the land of a map whose scene will be loaded soon.</summary>
    public static void BuildAhead(string name, bool isSunTurned = false)
    {
        if (!Gpu.IsReady)
            return;
        Task.Run(() =>
        {
            if (MapFile.Load(name) is not { } map)
                return;
            Sky.PaintAhead(map.Light);
            Build(map, isSunTurned);
        });
    }

    private static Built Build(MapFile map, bool isSunTurned)
    {
        lock (s_built)
        {
            var key = (map.Name, isSunTurned);
            if (s_built.TryGetValue(key, out var built) && !built.Pieces.IsFaulted)
                return built;
            // Keep the land of the harbour, to which the player returns after each battle, and of this map.
            foreach (var other in s_built.Keys.Where(k => k.Map != "harbour").ToArray())
                s_built.Remove(other);
            var sun = ToSun(Daylight.Named(map.Light), isSunTurned);
            var pieces = Task.Run(() => MapScenery.Build(map, ModelLibrary.Shared, sun));
            return s_built[key] = new(pieces, Task.Run(async () => map.Modes.Length > 0 ? MapScenery.ComputeShadows(map, await pieces, sun) : null));
        }
    }

    private static Vector3 ToSun(Daylight day, bool isTurned) => day.ToSun * new Vector3(isTurned ? -1 : 1, 1, isTurned ? -1 : 1);

    private SceneObject Add(string name)
    {
        var child = new SceneObject(name);
        child.SetParent(Object);
        return child;
    }

    protected internal override void OnUpdate()
    {
        if (m_distance is { } distance && SideWork.IsOver(distance))
        {
            m_distance = null;
            if (distance.IsCompletedSuccessfully)
                Sea.Land = distance.Result;
            else
                Log.Exception(distance.Exception!, this);
        }
        if (m_seen is { IsCompleted: true } seen)
        {
            m_seen = null;
            // If this failed, building the land has failed too, which is logged there.
            if (seen.IsCompletedSuccessfully)
                (Land, Sea.Shadows) = (seen.Result, seen.Result?.Shadows);
        }
        if (m_pieces is { IsCompleted: true } pieces)
        {
            m_pieces = null;
            if (!pieces.IsCompletedSuccessfully)
            {
                Log.Exception(pieces.Exception!, this);
                return;
            }
            foreach (var piece in pieces.Result)
            {
                var o = new SceneObject(piece.Near.Name);
                o.AddComponent<MapPieceRenderer>().Piece = piece;
                o.SetParent(m_land);
            }
        }
    }

    /// <summary>Waits until the land has been built, for pictures that must be complete.</summary>
    public void Finish()
    {
        Task.WhenAll((Task?)m_seen ?? (Task?)m_pieces ?? Task.CompletedTask, (Task?)m_distance ?? Task.CompletedTask).ContinueWith(_ => { }).Wait();
        OnUpdate();
        Sky.Finish();
    }

    private void AddBuoys(MapFile map)
    {
        if (map.Buoys.Length == 0 || map.Modes.Length == 0)
            return;
        var buoys = Add("Buoys");
        foreach (var at in map.Buoys)
        {
            var buoy = new SceneObject("Buoy");
            buoy.Transform.LocalPosition = new Vector3(at.X, 0, at.Y);
            buoy.Transform.LocalScale = new Vector3(0.7f);
            buoy.AddComponent<ModelRenderer>(m => m.Model = "buoy");
            buoy.AddComponent<Bobbing>();
            buoy.SetParent(buoys);
        }
    }

    /// <summary>Adds sailing boats beyond the buoys and gulls over lighthouses and forts, as decoration.</summary>
    private void AddDecoration(MapFile map)
    {
        const int SAILS = 7;
        var life = Add("Life");
        var dice = new Random(map.Name.Sum(c => c));
        for (var i = 0; i < SAILS; i++)
        {
            var turn = MathF.Tau * (i + 0.7f * dice.NextSingle()) / SAILS;
            var off = 17 + 12 * dice.NextSingle();
            var place = new Vector2(MathF.Sin(turn) * (map.HalfWidth + off), MathF.Cos(turn) * (map.HalfHeight + off));
            // These boats don't avoid land, so they get places without any.
            if (map.Coasts.Any(c => Outlines.Contains(c.Points, place) || c.Points.Any(p => Vector2.Distance(p, place) < 3)))
                continue;
            var sloop = SceneObject.Create("Sloop", life);
            sloop.Transform.LocalPosition = new Vector3(place.X, 0, place.Y);
            sloop.Transform.LocalAngles = new Vector3(0, dice.NextSingle() * 360, 0);
            sloop.Transform.LocalScale = new Vector3(1.7f);
            sloop.AddComponent<ModelRenderer>(m => (m.Model, m.Colours) = ("sloop", i % 2 == 0 ? "" : "sail=#FF8166"));
            sloop.AddComponent<Bobbing>();
        }
        foreach (var mark in map.Models.Where(m => m.Model is "lighthouse" or "fort").Take(3))
        {
            var gulls = SceneObject.Create("Gulls", life);
            gulls.Transform.LocalPosition = new Vector3(mark.Place.X, 6.5f, mark.Place.Y);
            gulls.Transform.LocalScale = new Vector3(2.2f);
            gulls.AddComponent<Gulls>();
        }
    }

    /// <summary>Adds colliders for the prisms that stop shots and sight, so that rays hit them too.</summary>
    private void AddWalls(MapFile map)
    {
        var walls = Add("Walls");
        foreach (var prism in map.Cover)
        {
            var wall = new SceneObject("Wall") { Layer = m_wallLayer };
            wall.AddComponent<MeshCollider>().Mesh = Prism(prism);
            wall.SetParent(walls);
        }
    }

    private static Mesh Prism(MapPrism prism)
    {
        const float under = -2;
        var points = prism.Points;
        var count = points.Length;
        var corners = new Vector3[count * 2 + 1];
        var middle = Vector2.Zero;
        var area = 0f;
        for (var i = 0; i < count; i++)
        {
            corners[i] = new Vector3(points[i].X, under, points[i].Y);
            corners[count + i] = new Vector3(points[i].X, prism.Height, points[i].Y);
            middle += points[i] / count;
            var next = points[(i + 1) % count];
            area += points[i].X * next.Y - next.X * points[i].Y;
        }
        corners[^1] = new Vector3(middle.X, prism.Height, middle.Y);
        var triangles = new List<int>();
        for (var i = 0; i < count; i++)
        {
            var j = (i + 1) % count;
            // The order of the outline's points decides which side of the walls is outside.
            int[] faces = [i, count + i, j, j, count + i, count + j, count * 2, count + j, count + i];
            if (area < 0)
                faces = [i, j, count + i, j, count + j, count + i, count * 2, count + i, count + j];
            triangles.AddRange(faces);
        }
        return new Mesh { Positions = corners, Triangles = [.. triangles] };
    }
}
