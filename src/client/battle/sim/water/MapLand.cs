/*
 * Loads a map and puts its solid rocks, islands and buoys into the scene as children of this
 * object. OnStart adds the rock colliders at once and starts a task that builds the island meshes
 * and gets the land distances. ShowWhenDone waits for that task in a routine, hands the distances
 * to the SeaSurface and creates the scene objects. IsReady becomes true only after that, or at
 * once if there is no map to load.
 */
using System.Collections;
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>The current map's islands and buoys, and the rocks that stop shells. The meshes are built on other cores and appear when they are done.</summary>
public sealed class MapLand : Behaviour
{
    private const float NearPixels = 220;

    [Bound] private string m_map = "";
    private Task<(MapPiece[] Pieces, MapGrid Land)>? m_work;

    /// <summary>Everything stands.</summary>
    public bool IsReady { get; private set; }

    protected override void OnStart()
    {
        if (MapFiles.Load(m_map != "" ? m_map : InstanceController.MapData?.FileName ?? "") is not { } map)
        {
            IsReady = true;
            return;
        }
        foreach (var prism in map.Cover)
            AddRock(prism);
        var sun = Light.ToSun;
        // The light is read before the task starts, so the task itself works only with values that
        // are handed to it.
        m_work = Task.Run(() => (MapScenery.Build(map, ModelLibrary.Shared, sun), map.LandDistance));
        StartRoutine(ShowWhenDone(map));
    }

    private IEnumerator ShowWhenDone(MapFile map)
    {
        yield return Wait.Until(() => m_work!.IsCompleted);
        // Result throws if the build failed; the routine then ends here and IsReady stays false.
        var (pieces, land) = m_work!.Result;
        if (Get<SeaSurface>() is { } sea)
            sea.Land = land;
        foreach (var piece in pieces)
            AddIsland(piece);
        foreach (var place in map.Buoys)
        {
            var buoy = new SceneObject("Buoy");
            buoy.AddComponent<ModelRenderer>(m => m.Model = "buoy");
            buoy.AddComponent<WaterSurfaceFloater>();
            buoy.Transform.LocalPosition = new Vector3(place.X, 0, place.Y);
            buoy.SetParent(Object);
        }
        IsReady = true;
    }

    private void AddIsland(MapPiece piece)
    {
        var island = new SceneObject("Island");
        island.Transform.LocalPosition = piece.Middle;
        SceneObject Level(string name, ModelMesh mesh)
        {
            var level = new SceneObject(name);
            // The meshes have map coordinates. Moving them back by the middle keeps them in place,
            // while the island's own origin lies at its middle.
            level.Transform.LocalPosition = -piece.Middle;
            level.AddComponent<MeshRenderer>(m => m.Mesh = Mesh.From(mesh));
            level.SetParent(island);
            return level;
        }
        var near = Level("Near", piece.Near);
        var far = Level("Far", piece.Far);
        island.AddComponent<LevelOfDetail>(lod =>
        {
            lod.Levels.AddRange([near, far]);
            lod.Pixels.Add(NearPixels);
            lod.Size = piece.Radius * 2;
        });
        island.SetParent(Object);
    }

    private void AddRock(MapPrism prism)
    {
        var n = prism.Points.Length;
        // Indices 0 to n-1 are the lower corners, n to 2n-1 the upper ones in the same order, and
        // 2n+1 is the middle of the top.
        var points = new Vector3[n * 2 + 2];
        var middle = prism.Points.Aggregate(Vector2.Zero, (a, b) => a + b) / n;
        (points[n * 2], points[n * 2 + 1]) = (new Vector3(middle.X, 0, middle.Y), new Vector3(middle.X, prism.Height, middle.Y));
        var turn = 0f;
        for (var i = 0; i < n; i++)
        {
            var (a, b) = (prism.Points[i], prism.Points[(i + 1) % n]);
            // The sum is twice the signed area of the outline, so its sign gives the direction.
            // The square (0,0), (1,0), (1,1), (0,1) gives 2, and the reverse order gives -2.
            turn += a.X * b.Y - a.Y * b.X;
            points[i] = new Vector3(a.X, -1, a.Y);
            points[i + n] = new Vector3(a.X, prism.Height, a.Y);
        }
        var indices = new List<int>();
        for (var i = 0; i < n; i++)
        {
            // Outlines may run either way round; the outside must be the front.
            var (a, b) = turn > 0 ? (i, (i + 1) % n) : ((i + 1) % n, i);
            // Two triangles make the side below this edge, and the third joins the edge to the
            // middle of the top.
            indices.AddRange([a, a + n, b, b, a + n, b + n, a + n, n * 2 + 1, b + n]);
        }
        var rock = new SceneObject("Rock") { Layer = Layers.SolidNoOcclusion };
        rock.AddComponent<MeshCollider>(c => c.Mesh = new Mesh { Name = "rock", Positions = points, Triangles = [.. indices] });
        rock.SetParent(Object);
    }
}
