using System.Collections.Concurrent;
using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Zorth.Engine;

/// <summary>Wraps all calls of the graphics library and skips needless changes of its state. Without a window <see cref="IsReady"/> is false and nothing else may be called.</summary>
internal static unsafe class Gpu
{
    /// <summary>Whether the machine has a graphics card, as far as that can be found out before a window is open.</summary>
    public static bool HasCard { get; } = !OperatingSystem.IsLinux() || Directory.Exists("/dev/dri") && Environment.GetEnvironmentVariable("LIBGL_ALWAYS_SOFTWARE") != "1";

    private const int UnsignedInt = 0x1405, Triangles = 4, One = 1, OneMinusSourceAlpha = 0x0303;

    /// <summary>Depth and stencil are always cleared together: they share memory, so clearing only one of them is several times slower.</summary>
    private const int ColourBits = 0x4000, DepthBits = 0x0100 | 0x0400;

    private static readonly ConcurrentQueue<(Thing Kind, uint Id)> s_released = new();
    private static delegate* unmanaged<int, int, int, void*, void> s_drawElements;
    private static delegate* unmanaged<void> s_flush;
    private static delegate* unmanaged<int, int, void> s_blend;
    private static delegate* unmanaged<int, void> s_clear;
    private static delegate* unmanaged<int, int, int, int, int, int, int, int, void> s_copyToTexture;
    private static uint s_shader, s_vertexArray;
    private static readonly uint[] s_textures = new uint[8];
    private static bool? s_blending, s_depthTest, s_depthWrite;
    private static Culling? s_culling;

    public enum Thing { Texture, Buffer, VertexArray, Framebuffer, Program }

    /// <summary>Whether there is a window to draw in.</summary>
    public static bool IsReady { get; private set; }

    /// <summary>Whether everything is drawn upside down now: textures have their top row first.</summary>
    public static bool IsFlipped { get; private set; }

    /// <summary>Whether the reflection in the water is being drawn. It mirrors the world, so front and back of triangles change places.</summary>
    public static bool IsMirrored
    {
        get;
        set
        {
            field = value;
            s_culling = null;
        }
    }

    /// <summary>The number of draw calls and triangles in this frame.</summary>
    public static int DrawCalls, DrawnTriangles;

    public static void Open()
    {
        var library = Library();
        s_drawElements = (delegate* unmanaged<int, int, int, void*, void>)NativeLibrary.GetExport(library, "glDrawElements");
        s_flush = (delegate* unmanaged<void>)NativeLibrary.GetExport(library, "glFlush");
        s_blend = (delegate* unmanaged<int, int, void>)NativeLibrary.GetExport(library, "glBlendFunc");
        s_clear = (delegate* unmanaged<int, void>)NativeLibrary.GetExport(library, "glClear");
        s_copyToTexture = (delegate* unmanaged<int, int, int, int, int, int, int, int, void>)NativeLibrary.GetExport(library, "glCopyTexSubImage2D");
        var name = ((delegate* unmanaged<int, sbyte*>)NativeLibrary.GetExport(library, "glGetString"))(0x1F01);
        Device.GraphicsCard = name == null ? "unknown" : new string(name);
        // Some drivers return the card's memory in kilobytes. The others leave the 0 and set an error flag, which must be cleared.
        var memory = 0;
        ((delegate* unmanaged<int, int*, void>)NativeLibrary.GetExport(library, "glGetIntegerv"))(0x9047, &memory);
        ((delegate* unmanaged<int>)NativeLibrary.GetExport(library, "glGetError"))();
        Device.GraphicsMemoryMegabytes = memory / 1024;
        // Defaults for vertices without a colour or normal: white, facing up.
        var (white, up) = (Vector4.One, Vector3.UnitY);
        Rlgl.SetVertexAttributeDefault(3, &white, 3, 4);
        Rlgl.SetVertexAttributeDefault(2, &up, 2, 3);
        IsReady = Device.HasPicture = true;
        ForgetState();
    }

    private static nint Library()
    {
        string[] names = OperatingSystem.IsWindows() ? ["opengl32.dll"]
            : OperatingSystem.IsMacOS() ? ["/System/Library/Frameworks/OpenGL.framework/OpenGL"]
            : ["libGL.so.1", "libOpenGL.so.0", "libGL.so"];
        foreach (var name in names)
        {
            if (NativeLibrary.TryLoad(name, out var library))
                return library;
        }
        throw new DllNotFoundException($"The graphics library {names[0]} is missing");
    }

    public static void Close()
    {
        IsReady = Device.HasPicture = false;
        s_released.Clear();
    }

    /// <summary>Forgets the known state, because the library may have changed it; so the next calls set everything again.</summary>
    public static void ForgetState()
    {
        s_shader = s_vertexArray = 0;
        Array.Clear(s_textures);
        s_blending = s_depthTest = s_depthWrite = null;
        s_culling = null;
        s_blend(One, OneMinusSourceAlpha);
    }

    public static void BeginFrame()
    {
        DrawCalls = DrawnTriangles = 0;
        while (s_released.TryDequeue(out var thing))
            Unload(thing.Kind, thing.Id);
    }

    /// <summary>Frees an object of the graphics library at the beginning of the next frame. Any thread may call it.</summary>
    public static void Release(Thing kind, uint id)
    {
        if (id != 0 && IsReady)
            s_released.Enqueue((kind, id));
    }

    private static void Unload(Thing kind, uint id)
    {
        switch (kind)
        {
            case Thing.Texture:
                Rlgl.UnloadTexture(id);
                for (var i = 0; i < s_textures.Length; i++)
                {
                    if (s_textures[i] == id)
                        s_textures[i] = 0;
                }
                break;
            case Thing.Buffer: Rlgl.UnloadVertexBuffer(id); break;
            case Thing.VertexArray:
                Rlgl.UnloadVertexArray(id);
                // The next vertex array may get the same id.
                if (s_vertexArray == id)
                    s_vertexArray = 0;
                break;
            case Thing.Framebuffer: Rlgl.UnloadFramebuffer(id); break;
            case Thing.Program:
                Rlgl.UnloadShaderProgram(id);
                if (s_shader == id)
                    s_shader = 0;
                break;
        }
    }

    /// <summary>The framebuffer that is used in place of the window when the game draws at a lower resolution; 0 for the window itself.</summary>
    public static uint WindowStandIn { get; set; }

    /// <summary>Sets the framebuffer to draw into; 0 is the window.</summary>
    public static void UseTarget(uint framebuffer, int width, int height)
    {
        if (framebuffer == 0 && WindowStandIn != 0)
            Rlgl.EnableFramebuffer(WindowStandIn);
        else if (framebuffer == 0)
            Rlgl.DisableFramebuffer();
        else
            Rlgl.EnableFramebuffer(framebuffer);
        Rlgl.Viewport(0, 0, width, height);
        IsFlipped = framebuffer != 0;
        s_culling = null;
    }

    public static void Clear(Colour? colour, bool depth)
    {
        if (depth)
            SetDepth(true, true);
        if (colour is { } c)
        {
            var p = c.Premultiplied;
            Rlgl.ClearColor((byte)p, (byte)(p >> 8), (byte)(p >> 16), (byte)(p >> 24));
        }
        s_clear((colour != null ? ColourBits : 0) | (depth ? DepthBits : 0));
    }

    /// <summary>Makes the graphics card, or the other processor cores, begin with the calls so far.</summary>
    public static void Flush() => s_flush();

    public static void UseShader(uint program)
    {
        if (s_shader == program)
            return;
        s_shader = program;
        Rlgl.EnableShader(program);
    }

    public static void UseVertexArray(uint id)
    {
        if (s_vertexArray == id)
            return;
        s_vertexArray = id;
        Rlgl.EnableVertexArray(id);
    }

    public static void UseTexture(int slot, uint id)
    {
        if (s_textures[slot] == id)
            return;
        s_textures[slot] = id;
        Rlgl.ActiveTextureSlot(slot);
        Rlgl.EnableTexture(id);
    }

    /// <summary>Forgets the texture in the first slot. Call it before functions of the library that create or change textures, since they bind them there.</summary>
    public static void ForgetBoundTexture()
    {
        Rlgl.ActiveTextureSlot(0);
        s_textures[0] = uint.MaxValue;
    }

    public static void SetBlending(bool on)
    {
        if (s_blending == on)
            return;
        s_blending = on;
        if (on)
            Rlgl.EnableColorBlend();
        else
            Rlgl.DisableColorBlend();
    }

    public static void SetDepth(bool test, bool write)
    {
        if (s_depthTest != test)
        {
            s_depthTest = test;
            if (test)
                Rlgl.EnableDepthTest();
            else
                Rlgl.DisableDepthTest();
        }
        if (s_depthWrite != write)
        {
            s_depthWrite = write;
            if (write)
                Rlgl.EnableDepthMask();
            else
                Rlgl.DisableDepthMask();
        }
    }

    public static void SetCulling(Culling culling)
    {
        if (s_culling == culling)
            return;
        s_culling = culling;
        if (culling == Culling.None)
        {
            Rlgl.DisableBackfaceCulling();
            return;
        }
        Rlgl.EnableBackfaceCulling();
        // Front faces run clockwise here but counterclockwise for the library. Flipping the picture or mirroring the world reverses that.
        var backIsLibraryFront = IsFlipped == IsMirrored;
        Rlgl.SetCullFace(culling == Culling.Back == backIsLibraryFront ? 0 : 1);
    }

    public static void DrawIndexed(int first, int count)
    {
        DrawCalls++;
        DrawnTriangles += count / 3;
        s_drawElements(Triangles, count, UnsignedInt, (void*)(nint)(first * 4));
    }

    /// <summary>Copies the current picture into a texture of the same size.</summary>
    public static void CopyTargetTo(uint texture, int width, int height)
    {
        ForgetBoundTexture();
        Rlgl.EnableTexture(texture);
        s_copyToTexture(0x0DE1, 0, 0, 0, 0, 0, width, height);
    }

    public static void SetUniform(int location, Matrix4x4 matrix) => Rlgl.SetUniformMatrix(location, Matrix4x4.Transpose(matrix));

    /// <summary>Adjusts a matrix to the current target, which may have to be drawn upside down.</summary>
    public static Matrix4x4 AdjustToTarget(Matrix4x4 viewProjection) =>
        IsFlipped ? viewProjection * Matrix4x4.CreateScale(1, -1, 1) : viewProjection;
}
