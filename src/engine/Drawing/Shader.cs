/*
 * Loads shader files, compiles them and feeds them their values. Get finds or loads a Shader by
 * name, with its includes already expanded. Use then picks or compiles the Variant for a string of
 * keywords and makes its program the active one, after which Variant.Apply can set the uniforms,
 * since these always go to the active program. A Variant finds its uniforms by searching the
 * source text, not by asking the graphics library. If a file is missing or doesn't compile, a
 * built-in magenta shader takes its place, so drawing goes on.
 */
using System.Numerics;
using System.Text;
using System.Text.RegularExpressions;
using Raylib_cs;

namespace Zorth.Engine;

/// <summary>A shader from a file in content/shaders, which contains both its vertex and its fragment part. Each set of keywords gives a variant, which is compiled when first used.</summary>
public sealed partial class Shader
{
    private static readonly Dictionary<string, Shader> s_known = [];

    private readonly Dictionary<string, Variant> m_variants = [];
    private readonly string? m_source;

    private Shader(string name, string? source) => (Name, m_source) = (name, source);

    public string Name { get; }

    /// <summary>Whether its file exists.</summary>
    public bool Exists => m_source != null;

    /// <summary>
    /// Loads inside the lock, so that two threads asking for one name get the same Shader. A
    /// missing file is remembered too, with Exists false, and isn't looked for again until
    /// ForgetAll.
    /// </summary>
    public static Shader Get(string name)
    {
        lock (s_known)
        {
            if (!s_known.TryGetValue(name, out var shader))
                s_known[name] = shader = new Shader(name, Load(name, 0));
            return shader;
        }
    }

    /// <summary>
    /// Returns the text with its includes expanded recursively. The shader's own file has depth 0,
    /// and includes may go down to depth 4; the limit ends the recursion when a file includes
    /// itself. A failed include becomes empty text, while a failed main file gives null.
    /// </summary>
    private static string? Load(string name, int depth)
    {
        var text = Content.ReadText($"shaders/{name}.glsl");
        if (text == null || depth > 4)
        {
            Log.Error($"shaders/{name}.glsl: there is no such shader");
            return null;
        }
        return Include().Replace(text, m => Load(m.Groups[1].Value, depth + 1) ?? "");
    }

    /// <summary>Forgets all shaders when the window closes, so that the next window compiles its own. Their programs are freed with the window.</summary>
    internal static void ForgetAll()
    {
        lock (s_known)
            s_known.Clear();
    }

    /// <summary>
    /// The keywords are the key just as they are written, so "A B" and "B A" compile two variants.
    /// </summary>
    internal Variant Use(string keywords)
    {
        if (!m_variants.TryGetValue(keywords, out var variant))
            m_variants[keywords] = variant = Compile(keywords);
        Gpu.UseShader(variant.Program);
        return variant;
    }

    private Variant Compile(string keywords)
    {
        var defines = string.Concat(keywords.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(k => $"#define {k}\n"));
        var source = m_source ?? Missing;
        var program = Link(defines, source);
        // The fallback is stored like any other variant, so a faulty shader logs its error once
        // for each string of keywords instead of in every frame. Variant must get the source that
        // was really linked, because it looks for uniforms there.
        if (program == 0)
        {
            Log.Error($"shaders/{Name}.glsl: it doesn't compile{(keywords == "" ? "" : " with " + keywords)}");
            source = Missing;
            program = Link("", source);
        }
        return new Variant(program, source);
    }

    private static unsafe uint Link(string defines, string source)
    {
        var halves = stackalloc uint[2];
        for (var i = 0; i < 2; i++)
        {
            // Both halves are compiled from the same text. VERTEX or FRAGMENT selects the part,
            // and BETWEEN lets one declaration serve as output of the first and input of the
            // second. The version has to come before all this, and the zero byte ends the text for
            // native code.
            var half = i == 0 ? "#define VERTEX\n#define BETWEEN out\n" : "#define FRAGMENT\n#define BETWEEN in\n";
            fixed (byte* code = Encoding.UTF8.GetBytes($"#version 330\n{half}{defines}{source}\0"))
                halves[i] = Rlgl.CompileShader((sbyte*)code, i == 0 ? 0x8B31 : 0x8B30);
            if (halves[i] == 0)
                return 0;
        }
        return Rlgl.LoadShaderProgram(halves[0], halves[1]);
    }

    private const string Missing = """
        uniform mat4 viewProjection;
        uniform mat4 world;
        #ifdef VERTEX
        layout(location = 0) in vec3 vertexPosition;
        void main() { gl_Position = viewProjection * world * vec4(vertexPosition, 1.0); }
        #else
        out vec4 colour;
        void main() { colour = vec4(1.0, 0.0, 1.0, 1.0); }
        #endif
        """;

    [GeneratedRegex(@"^#include\s+""?([\w-]+)""?\s*$", RegexOptions.Multiline)]
    private static partial Regex Include();

    /// <summary>
    /// Matches a declaration such as "uniform vec3 tint = vec3(1.0);". Arrays and declarations of
    /// several names don't match, so Apply leaves those alone.
    /// </summary>
    [GeneratedRegex(@"^\s*uniform\s+(\w+)\s+(\w+)\s*(?:=\s*[^;]+)?;", RegexOptions.Multiline)]
    private static partial Regex Uniform();

    /// <summary>A compiled shader program for one set of keywords, with the locations of its values.</summary>
    internal sealed unsafe class Variant
    {
        private readonly (int Id, int Location, char Kind, int Slot)[] m_uniforms;
        public readonly uint Program;
        public readonly int ViewProjection, World;

        public Variant(uint program, string source)
        {
            Program = program;
            ViewProjection = Locate("viewProjection");
            World = Locate("world");
            var uniforms = new List<(int, int, char, int)>();
            var slot = 0;
            var seen = new HashSet<string>();
            Gpu.UseShader(program);
            foreach (Match match in Uniform().Matches(source))
            {
                var name = match.Groups[2].Value;
                // The text also holds uniforms that these keywords exclude or that the compiler
                // removed; their location is negative. A name declared in both halves is taken
                // once. The two matrices are reached through their public locations instead.
                if (name is "viewProjection" or "world" || !seen.Add(name) || Locate(name) is var location && location < 0)
                    continue;
                var kind = match.Groups[1].Value switch
                {
                    "float" => '1',
                    "vec2" => '2',
                    "vec3" => '3',
                    "vec4" => '4',
                    "int" => 'i',
                    "mat4" => 'm',
                    _ => 't',
                };
                // Any type not listed above counts as a texture. The program keeps its slot
                // number, so it is written just once here, and Apply only binds textures to slots.
                // A sampler, a float and another sampler get slots 0, none and 1.
                if (kind == 't')
                {
                    var s = slot;
                    Rlgl.SetUniform(location, &s, 4, 1);
                }
                uniforms.Add((ShaderValues.IdOf(name), location, kind, kind == 't' ? slot++ : 0));
            }
            m_uniforms = [.. uniforms];
        }

        private int Locate(string name)
        {
            fixed (byte* text = Encoding.ASCII.GetBytes(name + "\0"))
                return Rlgl.GetLocationUniform(Program, (sbyte*)text);
        }

        public void Apply(ShaderValues? own, ShaderValues? material)
        {
            foreach (var (id, location, kind, slot) in m_uniforms)
            {
                // The first set that has the name wins, even if its texture is null, which then
                // shows as white. If none has it, the entry is empty and gives zeros, white or the
                // identity matrix, whatever initial value the source declares.
                if (!(own != null && own.TryGet(id, out var entry)) && !(material != null && material.TryGet(id, out entry)))
                    ShaderValues.Global.TryGet(id, out entry);
                var vector = entry.Vector;
                switch (kind)
                {
                    case 't':
                        Gpu.UseTexture(slot, (entry.Texture ?? Texture.White).Use());
                        break;
                    case 'm':
                        Gpu.SetUniform(location, entry.Matrix?[0] ?? Matrix4x4.Identity);
                        break;
                    case 'i':
                        var whole = (int)vector.X;
                        Rlgl.SetUniform(location, &whole, 4, 1);
                        break;
                    default:
                        // The kinds '1' to '4' become 0 to 3, the library's numbers for one to
                        // four floats, so a vec3 passes 2 and only X, Y and Z are read.
                        Rlgl.SetUniform(location, &vector, kind - '1', 1);
                        break;
                }
            }
        }
    }
}
