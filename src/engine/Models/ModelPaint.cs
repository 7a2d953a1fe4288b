using System.Numerics;

namespace Zorth.Engine;

/// <summary>A colour in a model, with values from 0 to 1, and whether the team's colour replaces it.</summary>
internal readonly record struct ModelPaint(Vector3 Rgb, bool Team)
{
    public ModelPaint Times(float factor) => this with { Rgb = Vector3.Clamp(Rgb * factor, Vector3.Zero, Vector3.One) };

    public uint Pack(float shade)
    {
        static uint Byte(float part) => (uint)(Math.Clamp(part, 0, 1) * 255 + 0.5f);
        var alpha = (uint)(Math.Clamp(shade, 0, 1) * 126 + 0.5f) + (Team ? 129u : 0);
        return Byte(Rgb.X) | Byte(Rgb.Y) << 8 | Byte(Rgb.Z) << 16 | alpha << 24;
    }
}
