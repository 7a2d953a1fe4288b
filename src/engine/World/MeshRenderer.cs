/*
 * Draws one mesh, either assigned directly or fetched by the model's name when Mesh is read. Paint
 * and WorldBounds both read that property, so either can start the load, which the calling thread
 * waits for.
 */
namespace Zorth.Engine;

/// <summary>Draws a mesh at the position of its object.</summary>
public sealed class MeshRenderer : Renderer
{
    private static readonly Material s_solid = new("solid") { Name = "solid" };

    [Bound] private string m_model = "";
    [Bound] private Colour m_team = Colour.White;
    private Mesh? m_mesh;
    private string m_loaded = "";

    public Mesh? Mesh
    {
        get
        {
            if (m_mesh == null && m_model != m_loaded)
            {
                // Noted before the load, so that a name for which Get returns null isn't asked for
                // again at each read.
                m_loaded = m_model;
                m_mesh = ModelMeshes.Get(m_model, ModelLevel.Near);
            }
            return m_mesh;
        }
        set => m_mesh = value;
    }

    /// <summary>The name of a model in content/models to draw, optionally followed by colours.</summary>
    public string Model
    {
        get => m_model;
        set
        {
            m_model = value;
            m_mesh = null;
        }
    }

    private protected override Material DefaultMaterial() => s_solid;

    public override Bounds WorldBounds => Mesh?.Bounds.Transformed(Transform.WorldMatrix) ?? default;

    internal override void Paint(in DrawView view)
    {
        if (Mesh is not { } mesh)
            return;
        var variant = Used.Use(view.ViewProjection, OwnValues);
        // A negative World means that this variant has no place for the matrix.
        if (variant.World >= 0)
            Gpu.SetUniform(variant.World, Transform.WorldMatrix);
        mesh.Draw();
    }
}
