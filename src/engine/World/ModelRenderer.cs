using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// Draws a model of content/models, with a level of detail that depends on its size on the screen. The model's nodes ("Weapon", "Muzzle", "Flag", "Funnel",
/// "Rudder") become child objects, to which others can be attached.
/// </summary>
public sealed class ModelRenderer : Renderer
{
    private static readonly Material s_far = new("solid") { Name = "model" };
    private static readonly Material s_near = MakeNear(), s_pierced = MakePierced();

    [Bound] private string m_model = "";
    [Bound] private string m_colours = "";
    [Bound] private Colour m_team = Colour.Parse("#1AC7B3");
    [Bound] private bool m_isFine;
    [Bound] private int m_forced = -1;
    private readonly Task<Mesh?>?[] m_meshes = new Task<Mesh?>?[4];
    private ModelMesh? m_coarse;
    private Mesh? m_shape;
    private string? m_full;
    private ModelLevel m_shown = ModelLevel.Far;

    /// <summary>The last mesh drawn, which is kept while one with other colours is being built.</summary>
    private Mesh? m_last;

    /// <summary>The colours of the player's own team and of the other one.</summary>
    public static readonly Colour OwnTeam = new(0.10f, 0.78f, 0.70f), OtherTeam = new(0.96f, 0.30f, 0.22f);

    private static Material MakePierced()
    {
        var material = new Material("solid") { Name = "model, with a hole" };
        material.SetKeyword("HOLE", true);
        return material;
    }

    private static Material MakeNear()
    {
        var material = new Material("solid") { Name = "model, light for each pixel" };
        material.SetKeyword("PIXEL", true);
        return material;
    }

    public string Model
    {
        get => m_model;
        set
        {
            if (m_model == value)
                return;
            m_model = value;
            Forget();
        }
    }

    /// <summary>Colours that replace those of the model, such as "skin=#3D78C9 trim=gold".</summary>
    public string Colours
    {
        get => m_colours;
        set
        {
            if (m_colours == value)
                return;
            m_colours = value;
            m_full = null;
            Array.Clear(m_meshes);
        }
    }

    public Colour Team { get => m_team; set => m_team = value; }

    /// <summary>Whether lighting is computed for each pixel, for the player's own ship and objects in the harbour.</summary>
    public bool IsFine { get => m_isFine; set => m_isFine = value; }

    /// <summary>The level of detail to draw whatever the size on the screen; -1 chooses it by the size.</summary>
    public int Forced { get => m_forced; set => m_forced = value; }

    /// <summary>The model at its lowest level of detail, for its bounds, nodes, shadow and waterline. Null if there is no such model.</summary>
    public ModelMesh? Coarse
    {
        get
        {
            if (m_coarse == null && m_model != "")
            {
                try
                {
                    m_coarse = ModelLibrary.Shared.Get(m_model, ModelLevel.Far);
                }
                catch (RecipeException e)
                {
                    Log.Error($"{Object.Path}: {e.Message}");
                    m_model = "";
                }
            }
            return m_coarse;
        }
    }

    /// <summary>The mesh of the lowest level of detail without colours, which is available at once.</summary>
    internal Mesh? Shape => Coarse is { } coarse ? m_shape ??= ModelMeshes.ShapeOf(coarse) : null;

    /// <summary>Builds the model at its lowest level of detail and at the given one on another thread, so that no frame waits for it.</summary>
    public void BuildAhead(ModelLevel level = ModelLevel.Far)
    {
        var model = m_model;
        if (model != "")
        {
            Task.Run(() =>
            {
                ModelMeshes.Get(model, ModelLevel.Far);
                ModelMeshes.Get(model, level);
            });
        }
    }

    private string Full => m_full ??= m_colours == "" ? m_model : $"{m_model} {m_colours}";

    private void Forget()
    {
        m_coarse = null;
        m_shape = null;
        m_full = null;
        m_last = null;
        Array.Clear(m_meshes);
        if (HasObject && Created)
            PlaceNodes();
    }

    protected internal override void OnCreate() => PlaceNodes();

    /// <summary>Creates the child objects for the model's nodes at once, also if this object isn't active yet.</summary>
    public void PlaceNodes()
    {
        var taken = new HashSet<SceneObject>();
        foreach (var node in Coarse?.Nodes ?? [])
        {
            // Several nodes can have the same name, such as two funnels.
            var child = Object.Children.FirstOrDefault(c => c.Name == node.Name && !taken.Contains(c));
            if (child == null)
            {
                child = new SceneObject(node.Name) { Layer = Object.Layer };
                child.SetParent(Object);
            }
            taken.Add(child);
            Matrix4x4.Decompose(node.Place, out _, out var turn, out var at);
            child.Transform.LocalPosition = at;
            child.Transform.LocalRotation = turn;
        }
    }

    private protected override Material DefaultMaterial() => m_isFine || Gpu.HasCard ? s_near : s_far;

    public override Bounds WorldBounds => Coarse is { } mesh ? new Bounds(mesh.Min, mesh.Max).Transformed(Transform.WorldMatrix) : default;

    private Mesh? Choose(in DrawView view) => m_last = Find(view) ?? m_last;

    private Mesh? Find(in DrawView view)
    {
        var level = ModelLevel.Picture;
        if (m_forced >= 0)
            level = (ModelLevel)Math.Min(m_forced, 3);
        else if (view.Camera is { } camera)
        {
            // Attached models use the size of the one they stand on, so that a ship's gun gets the same level of detail as its hull.
            var bounds = (Object.Parent?.GetInParents<ModelRenderer>() is { Coarse: not null } below ? below : this).WorldBounds;
            var size = bounds.Size;
            var pixels = MathF.Max(size.X, MathF.Max(size.Y, size.Z)) * camera.PixelsPerUnit(bounds.Centre);
            var slack = m_shown == ModelLevel.Near ? 0.9f : 1;
            if (view.IsMirror)
                pixels /= 3;
            level = pixels > 200 * slack ? ModelLevel.Near : pixels > 80 * slack ? ModelLevel.Middle : ModelLevel.Far;
        }
        m_shown = level;
        // Until this level has been built, draw the next coarser one that is ready.
        for (var i = (int)level; i < 4; i++)
        {
            if (Ready(i) is { } mesh)
                return mesh;
        }
        for (var i = (int)level - 1; i >= 0; i--)
        {
            if (m_meshes[i] is { IsCompletedSuccessfully: true } finer)
                return finer.Result;
        }
        return null;
    }

    private Mesh? Ready(int level)
    {
        var task = m_meshes[level] ??= Build(Full, (ModelLevel)level);
        return task.IsCompletedSuccessfully ? task.Result : null;
    }

    private static Task<Mesh?> Build(string name, ModelLevel level) => Task.Run(() => ModelMeshes.Get(name, level));

    /// <summary>Waits until the right level of detail has been built, for pictures that must be complete.</summary>
    public void Finish()
    {
        for (var i = 0; i < 4; i++)
        {
            if (i > 0 || m_forced == 0)
                Ready(i);
        }
        foreach (var task in m_meshes)
            task?.Wait();
    }

    internal override void Paint(in DrawView view)
    {
        if (m_model == "" || Choose(view) is not { } mesh)
            return;
        Values.Set("_Team", m_team);
        var material = Used;
        if (!view.IsMirror && ClearView.IsHiddenBy(WorldBounds))
            material = s_pierced;
        var variant = material.Use(view.ViewProjection, OwnValues);
        Gpu.SetUniform(variant.World, Transform.WorldMatrix);
        mesh.Draw();
    }
}
