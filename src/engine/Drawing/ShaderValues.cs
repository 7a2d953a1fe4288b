/*
 * Stores shader values in a small array that is searched from the start. Names become numbers
 * through a table shared by all instances, so that Shader.Variant can look up its uniforms by
 * number without comparing strings. The setters go through At, which adds a missing entry; the
 * getters go through Find and return zero or null for a missing one.
 */
using System.Numerics;

namespace Zorth.Engine;

/// <summary>Named values for shaders. Values of a renderer take precedence over those of its material, and these over the global ones.</summary>
public sealed class ShaderValues
{
    private static readonly Dictionary<string, int> s_ids = [];
    private static readonly Lock s_lock = new();

    private Entry[] m_entries = new Entry[4];
    private int m_count;

    /// <summary>
    /// One name has one entry with room for each sort of value, and setting one sort leaves the
    /// others as they were.
    /// </summary>
    internal struct Entry
    {
        public int Id;
        public Vector4 Vector;
        public Texture? Texture;
        public Matrix4x4[]? Matrix;
    }

    /// <summary>The values for all shaders.</summary>
    public static ShaderValues Global { get; } = new();

    /// <summary>
    /// Numbers start at 1 and are never given up, so a compiled variant can keep them.
    /// </summary>
    internal static int IdOf(string name)
    {
        lock (s_lock)
        {
            if (!s_ids.TryGetValue(name, out var id))
                s_ids[name] = id = s_ids.Count + 1;
            return id;
        }
    }

    public bool IsEmpty => m_count == 0;

    public void Set(string name, float value) => At(name).Vector = new Vector4(value, 0, 0, 0);

    public void Set(string name, Vector2 value) => At(name).Vector = new Vector4(value, 0, 0);

    public void Set(string name, Vector3 value) => At(name).Vector = new Vector4(value, 0);

    public void Set(string name, Vector4 value) => At(name).Vector = value;

    /// <summary>Sets a colour without premultiplying it.</summary>
    public void Set(string name, Colour value) => At(name).Vector = value.ToVector();

    public void Set(string name, Texture? value) => At(name).Texture = value;

    public void Set(string name, Matrix4x4 value)
    {
        ref var entry = ref At(name);
        // The array is made once and then overwritten, so it must never be shared between two
        // sets.
        entry.Matrix ??= new Matrix4x4[1];
        entry.Matrix[0] = value;
    }

    public bool Has(string name) => Find(IdOf(name)) >= 0;

    public float GetFloat(string name) => GetVector(name).X;

    public Vector4 GetVector(string name) => Find(IdOf(name)) is >= 0 and var i ? m_entries[i].Vector : default;

    public Colour GetColour(string name)
    {
        var v = GetVector(name);
        return new Colour(v.X, v.Y, v.Z, v.W);
    }

    public Texture? GetTexture(string name) => Find(IdOf(name)) is >= 0 and var i ? m_entries[i].Texture : null;

    public void Clear()
    {
        // At fills in only the Id of a new entry, so old values would reappear there if they
        // weren't erased.
        Array.Clear(m_entries);
        m_count = 0;
    }

    public void CopyTo(ShaderValues other)
    {
        other.m_entries = [.. m_entries];
        other.m_count = m_count;
        // Copying the entries copies just the references to the matrices. Each gets its own array,
        // or a later Set would change both sets. Textures stay shared.
        foreach (ref var entry in other.m_entries.AsSpan())
            entry.Matrix = entry.Matrix == null ? null : [entry.Matrix[0]];
    }

    private int Find(int id)
    {
        for (var i = 0; i < m_count; i++)
        {
            if (m_entries[i].Id == id)
                return i;
        }
        return -1;
    }

    internal bool TryGet(int id, out Entry entry)
    {
        var i = Find(id);
        entry = i < 0 ? default : m_entries[i];
        return i >= 0;
    }

    /// <summary>
    /// Use the reference at once: adding another name can replace the array, and writes would then
    /// go to the old one.
    /// </summary>
    private ref Entry At(string name)
    {
        var id = IdOf(name);
        var i = Find(id);
        if (i < 0)
        {
            if (m_count == m_entries.Length)
                Array.Resize(ref m_entries, m_count * 2);
            i = m_count++;
            m_entries[i].Id = id;
        }
        return ref m_entries[i];
    }
}
