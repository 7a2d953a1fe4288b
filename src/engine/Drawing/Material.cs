using System.Numerics;

namespace Zorth.Engine;

/// <summary>A shader with its values and keywords. Several renderers may share one; change a copy to change only one of them.</summary>
public sealed class Material : ICopied
{
    private readonly SortedSet<string> m_keywords = new(StringComparer.Ordinal);
    private string m_variant = "", m_mirrored = " MIRROR";
    private readonly Shader m_shader;

    public Material(string shader) => m_shader = Shader.Get(shader);

    private Material(Material other)
    {
        m_shader = other.m_shader;
        Name = other.Name;
        Culling = other.Culling;
        IsTransparent = other.IsTransparent;
        WritesDepth = other.WritesDepth;
        TestsDepth = other.TestsDepth;
        Queue = other.Queue;
        other.Values.CopyTo(Values);
        m_keywords.UnionWith(other.m_keywords);
        (m_variant, m_mirrored) = (other.m_variant, other.m_mirrored);
    }

    static Material() => Content.Register("materials", path => Shader.Get(path) is { Exists: true } ? new Material(path) { Name = path } : null);

    public string Name { get; set; } = "";

    public ShaderValues Values { get; } = new();

    public Culling Culling { get; set; } = Culling.Back;

    /// <summary>Whether it is blended with what lies behind it. Such objects are drawn after solid ones, from far to near.</summary>
    public bool IsTransparent { get; set; }

    public bool WritesDepth { get; set; } = true;

    public bool TestsDepth { get; set; } = true;

    /// <summary>The drawing order among solid or among transparent objects; lower ones come first.</summary>
    public int Queue { get; set; }

    /// <summary>The main texture, "_MainTex" in shaders.</summary>
    public Texture? Texture
    {
        get => Values.GetTexture("_MainTex");
        set => Values.Set("_MainTex", value);
    }

    /// <summary>The main colour, "_Color" in shaders.</summary>
    public Colour Colour
    {
        get => Values.Has("_Color") ? Values.GetColour("_Color") : Colour.White;
        set => Values.Set("_Color", value);
    }

    public void Set(string name, float value) => Values.Set(name, value);
    public void Set(string name, Vector2 value) => Values.Set(name, value);
    public void Set(string name, Vector3 value) => Values.Set(name, value);
    public void Set(string name, Vector4 value) => Values.Set(name, value);
    public void Set(string name, Colour value) => Values.Set(name, value);
    public void Set(string name, Texture? value) => Values.Set(name, value);
    public void Set(string name, Matrix4x4 value) => Values.Set(name, value);
    public float GetFloat(string name) => Values.GetFloat(name);
    public Vector4 GetVector(string name) => Values.GetVector(name);

    public bool HasKeyword(string keyword) => m_keywords.Contains(keyword);

    public void SetKeyword(string keyword, bool on)
    {
        if (on ? m_keywords.Add(keyword) : m_keywords.Remove(keyword))
        {
            m_variant = string.Join(' ', m_keywords);
            m_mirrored = m_variant + " MIRROR";
        }
    }

    /// <summary>Makes an independent material with the same shader, values and keywords.</summary>
    public Material Copy() => new(this);

    // Copies of an object share its material.
    object ICopied.Copy(Func<object?, object?> map) => this;

    /// <summary>Sets shader, values and state of the graphics library for drawing with this material.</summary>
    /// <param name="own">Values of the renderer, which count before those of the material.</param>
    internal Shader.Variant Use(in Matrix4x4 viewProjection, ShaderValues? own = null)
    {
        var variant = m_shader.Use(Gpu.IsMirrored ? m_mirrored : m_variant);
        variant.Apply(own, Values);
        if (variant.ViewProjection >= 0)
            Gpu.SetUniform(variant.ViewProjection, Gpu.AdjustToTarget(viewProjection));
        Gpu.SetBlending(IsTransparent);
        Gpu.SetDepth(TestsDepth, WritesDepth && !IsTransparent);
        Gpu.SetCulling(Culling);
        return variant;
    }
}
