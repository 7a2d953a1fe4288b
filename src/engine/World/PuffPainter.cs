using System.Numerics;

namespace Zorth.Engine;

/// <summary>Paints clouds, flames, splashes and similar shapes into a premultiplied picture, for particles and the sky.</summary>
internal sealed class PuffPainter(int width, int height)
{
    private readonly Vector4[] m_pixels = new Vector4[width * height];

    public static readonly Vector3 White = Vector3.One, Shade = new(0.66f, 0.80f, 0.94f);

    private delegate Vector4 Ink(Vector2 at);

    /// <summary>The colour of the surrounding light, which clouds take on.</summary>
    public Vector3 Tint { get; set; } = White;

    public float Tinted { get; set; }

    /// <summary>The ratio of vertical to horizontal pixels per degree, so that balls look round on a picture that will be stretched.</summary>
    public float Squash { get; set; } = 1;

    /// <summary>Fills the picture with one colour for each row.</summary>
    public void FillRows(Func<float, Vector3> colour)
    {
        for (var y = 0; y < height; y++)
            m_pixels.AsSpan(y * width, width).Fill(new Vector4(colour(y + 0.5f), 1));
    }

    private static float Smooth(float from, float to, float x)
    {
        var t = Math.Clamp((x - from) / (to - from), 0, 1);
        return t * t * (3 - 2 * t);
    }

    /// <summary>Draws premultiplied colours over the picture, within a rectangle.</summary>
    private void Fill(Vector2 min, Vector2 max, Ink ink)
    {
        var (left, right) = (Math.Max(0, (int)min.X), Math.Min(width, (int)max.X + 1));
        var (top, bottom) = (Math.Max(0, (int)min.Y), Math.Min(height, (int)max.Y + 1));
        for (var y = top; y < bottom; y++)
        {
            for (var x = left; x < right; x++)
            {
                var over = ink(new Vector2(x + 0.5f, y + 0.5f));
                if (over.W <= 0 && over is { X: 0, Y: 0, Z: 0 })
                    continue;
                ref var pixel = ref m_pixels[y * width + x];
                pixel = pixel * (1 - over.W) + over;
            }
        }
    }

    private static Vector4 Cover(Vector3 colour, float alpha) => new(colour * alpha, alpha);

    /// <summary>Paints a ball that is lit from the upper left.</summary>
    public void PaintSphere(Vector2 at, float radius, Vector3 light, Vector3 dark, float floor = float.MaxValue, float soft = 1)
    {
        var (flat, reach) = (new Vector2(radius, radius * Squash), new Vector2(radius + 1));
        Fill(at - reach, at + reach, p =>
        {
            var d = (p - at) / flat;
            var far = d.Length();
            var cover = Math.Clamp((1 - far) * radius / soft + 0.5f, 0, 1) * Math.Clamp((floor - p.Y) / soft + 0.5f, 0, 1);
            if (cover <= 0)
                return default;
            var up = MathF.Sqrt(Math.Max(0, 1 - far * far));
            var lit = Smooth(-0.75f, 0.75f, Vector3.Dot(new Vector3(d.X, d.Y, up), new Vector3(-0.45f, -0.72f, 0.53f)));
            return Cover(Vector3.Lerp(dark, light, lit), cover);
        });
    }

    /// <summary>Paints a puff of smoke: a round heap of balls.</summary>
    public void PaintPuff(Rect r, int seed)
    {
        var random = new Random(seed + 5);
        var radius = r.Width / 2;
        for (var i = 0; i < 9; i++)
        {
            var turn = i * 2.4f + random.NextSingle();
            var away = i == 8 ? 0 : 0.42f * radius;
            var place = r.Centre + new Vector2(MathF.Cos(turn), MathF.Sin(turn)) * away;
            PaintSphere(place, radius * (i == 8 ? 0.62f : 0.42f + 0.14f * random.NextSingle()), new Vector3(1), new Vector3(0.62f, 0.66f, 0.74f));
        }
    }

    /// <summary>Paints a cloud: a heap of balls with a flat base.</summary>
    public void PaintCloud(Vector2 middle, float half, float tall, int balls, Random random, float haze = 0)
    {
        var light = Vector3.Lerp(White, new Vector3(0.90f, 0.97f, 1), haze);
        var dark = Vector3.Lerp(Shade, new Vector3(0.80f, 0.92f, 0.98f), haze);
        light = Vector3.Lerp(light, light * Tint, Tinted);
        dark = Vector3.Lerp(dark, dark * Tint, Tinted);
        var heap = new (Vector2 At, float Radius)[balls];
        for (var i = 0; i < balls; i++)
        {
            var x = (random.NextSingle() + random.NextSingle() - 1) * 0.92f;
            var room = MathF.Sqrt(Math.Max(0.05f, 1 - x * x));
            var radius = tall / Squash * (0.22f + 0.26f * random.NextSingle()) * (0.45f + 0.55f * room);
            // All balls stand on the same line, so the base is flat.
            heap[i] = (middle + new Vector2(x * half, -radius * Squash * 0.97f - random.NextSingle() * tall * room * 0.5f), radius);
        }
        // Paint the higher balls first: they are behind the others.
        Array.Sort(heap, (a, b) => (a.At.Y + a.Radius * 0.3f).CompareTo(b.At.Y + b.Radius * 0.3f));
        foreach (var (at, radius) in heap)
        {
            var low = Math.Clamp((middle.Y - at.Y) / tall, 0, 1);
            PaintSphere(at, radius, light, Vector3.Lerp(dark, light, 0.05f + low * 0.45f), float.MaxValue, MathF.Max(1.5f, radius * (0.14f + 0.3f * haze)));
        }
    }

    public void PaintGlow(Rect r) => Fill(r.Min, r.Max, p =>
    {
        var far = Math.Clamp(1 - Vector2.Distance(p, r.Centre) / (r.Width / 2), 0, 1);
        var a = far * far * (3 - 2 * far);
        return Cover(White, a * a);
    });

    public void PaintBall(Rect r)
    {
        PaintSphere(r.Centre, r.Width / 2 - 1, new Vector3(0.30f, 0.32f, 0.40f), new Vector3(0.05f, 0.05f, 0.10f));
        PaintSphere(r.Centre + new Vector2(-0.2f, -0.22f) * r.Width, r.Width * 0.10f, White, White);
    }

    public void PaintDrop(Rect r) => PaintSphere(r.Centre, r.Width / 2 - 1, White, new Vector3(0.72f, 0.90f, 1));

    public void PaintSpark(Rect r) => Fill(r.Min, r.Max, p =>
    {
        var d = (p - r.Centre) / (r.Width / 2);
        var a = Math.Clamp(1.2f * (1 - MathF.Sqrt(MathF.Abs(d.X)) - MathF.Sqrt(MathF.Abs(d.Y))) + 0.15f, 0, 1);
        return Cover(White, a * Smooth(1, 0.6f, d.Length()));
    });

    public void PaintRing(Rect r) => Fill(r.Min, r.Max, p =>
    {
        var far = Vector2.Distance(p, r.Centre) / (r.Width / 2);
        return Cover(White, Smooth(0.62f, 0.84f, far) * Smooth(1, 0.9f, far));
    });

    public void PaintBubble(Rect r)
    {
        Fill(r.Min, r.Max, p =>
        {
            var far = Vector2.Distance(p, r.Centre) / (r.Width / 2);
            return Cover(new Vector3(0.85f, 0.97f, 1), Smooth(1, 0.93f, far) * (0.15f + 0.75f * Smooth(0.6f, 0.95f, far)));
        });
        PaintSphere(r.Centre + new Vector2(-0.18f, -0.2f) * r.Width, r.Width * 0.09f, White, White);
    }

    /// <summary>Paints a half bubble on the water, seen from a little above.</summary>
    public void PaintDome(Rect r)
    {
        const float seenFromAbove = 0.26f;
        Fill(r.Min, r.Max, p =>
        {
            var off = (p - r.Centre) / (r.Width / 2);
            var far = new Vector2(off.X, off.Y > 0 ? off.Y / seenFromAbove : off.Y).Length();
            return Cover(new Vector3(0.85f, 0.97f, 1), Smooth(1, 0.93f, far) * (0.15f + 0.75f * Smooth(0.7f, 0.95f, far)));
        });
        PaintSphere(r.Centre + new Vector2(-0.2f, -0.27f) * r.Width, r.Width * 0.035f, White, White);
    }

    /// <summary>Paints a band that fades towards its sides, for ribbons.</summary>
    public void PaintStreak(Rect r) => Fill(r.Min, r.Max, p => Cover(White, Smooth(0, 1, 1 - MathF.Abs((p.Y - r.Centre.Y) / (r.Height / 2)))));

    /// <summary>Paints a muzzle flash: a star that is white inside, then yellow, and orange at its edge.</summary>
    public void PaintStar(Rect r, int seed)
    {
        const int spikes = 9;
        var random = new Random(seed + 3);
        var lengths = new float[spikes];
        for (var i = 0; i < spikes; i++)
            lengths[i] = 0.62f + 0.38f * (i % 2 == 0 ? 1 : 0.35f) * (0.75f + 0.25f * random.NextSingle());
        Fill(r.Min, r.Max, p =>
        {
            var d = (p - r.Centre) / (r.Width / 2);
            var turn = (MathF.Atan2(d.Y, d.X) / MathF.Tau + 1) % 1 * spikes;
            var i = (int)turn;
            var tip = turn - i;
            var (peak, side) = (0.5f + 0.22f * (lengths[(i + 3) % spikes] - 0.8f), tip);
            var up = side < peak ? side / peak : (1 - side) / (1 - peak);
            // Straight edges from foot to point.
            var reach = 1 / (1 / 0.44f + (1 / lengths[i % spikes] - 1 / 0.44f) * up);
            var inside = (reach - d.Length()) / reach;
            var cover = Math.Clamp(inside * reach * r.Width / 2 + 0.5f, 0, 1);
            var colour = Vector3.Lerp(new Vector3(1, 0.56f, 0.10f), new Vector3(1, 0.86f, 0.25f), Smooth(0.02f, 0.22f, inside));
            colour = Vector3.Lerp(colour, new Vector3(1, 0.99f, 0.85f), Smooth(0.25f, 0.60f, inside));
            return Cover(colour, cover);
        });
    }

    /// <summary>Paints a pointed flame with a light core.</summary>
    public void PaintFlame(Rect r, int seed)
    {
        var lean = seed == 0 ? 0.16f : -0.13f;
        Fill(r.Min, r.Max, p =>
        {
            var up = 1 - (p.Y - r.Min.Y) / r.Height;
            var x = (p.X - r.Centre.X) / (r.Width / 2) - lean * MathF.Sin(up * 4.2f) * up * 1.6f;
            var half = up < 0.26f ? 0.62f * MathF.Sqrt(Math.Max(0, 1 - (0.26f - up) * (0.26f - up) / 0.0676f)) : 0.62f * MathF.Pow(Math.Max(0, 1 - (up - 0.26f) / 0.74f), 0.85f);
            var inside = half - MathF.Abs(x);
            var cover = Math.Clamp(inside * r.Width / 2 + 0.5f, 0, 1);
            var depth = inside / 0.62f;
            var colour = Vector3.Lerp(new Vector3(0.95f, 0.30f, 0.12f), new Vector3(1, 0.62f, 0.13f), Smooth(0.08f, 0.30f, depth));
            colour = Vector3.Lerp(colour, new Vector3(1, 0.93f, 0.55f), Smooth(0.32f, 0.68f, depth) * Smooth(0.75f, 0.35f, up));
            return Cover(colour, cover);
        });
    }

    /// <summary>Paints a ball of fire: a heap of balls that are lighter inside.</summary>
    public void PaintFire(Rect r, int seed)
    {
        var random = new Random(seed + 21);
        var radius = r.Width / 2;
        for (var i = 0; i < 12; i++)
        {
            // From the rim inwards and from orange to nearly white.
            var inner = i / 11f;
            var turn = i * 2.4f + random.NextSingle();
            var away = (1 - inner) * 0.56f * radius;
            var light = Vector3.Lerp(new Vector3(1, 0.62f, 0.14f), new Vector3(1, 0.98f, 0.80f), inner);
            var dark = Vector3.Lerp(new Vector3(0.90f, 0.24f, 0.06f), new Vector3(1, 0.80f, 0.28f), inner);
            PaintSphere(r.Centre + new Vector2(MathF.Cos(turn), MathF.Sin(turn)) * away, radius * (0.34f + 0.1f * random.NextSingle()), light, dark);
        }
    }

    /// <summary>Paints a grey splinter of wood or stone, which gets its colour from its particle.</summary>
    public void PaintChip(Rect r, int seed)
    {
        var random = new Random(seed + 31);
        var half = new Vector2(0.44f, 0.15f + 0.12f * random.NextSingle()) * r.Width;
        var slant = 0.3f + 0.4f * random.NextSingle();
        Fill(r.Min, r.Max, p =>
        {
            var d = p - r.Centre;
            d.X += d.Y * slant;
            var cover = Math.Clamp(half.X - MathF.Abs(d.X) + 0.5f, 0, 1) * Math.Clamp(half.Y * (1 - 0.35f * d.X / half.X) - MathF.Abs(d.Y) + 0.5f, 0, 1);
            return Cover(Vector3.One * (d.Y < -0.1f * half.Y ? 1 : 0.62f), cover);
        });
    }

    /// <summary>Paints a splash: a column of water with jets that bend outwards, each with a drop at its end.</summary>
    public void PaintSplash(Rect r, int seed)
    {
        var random = new Random(seed + 11);
        var foot = new Vector2(r.Centre.X, r.Max.Y - r.Height * 0.1f);
        var blue = new Vector3(0.62f, 0.85f, 1);
        float Uneven(float by) => 1 + by * (2 * random.NextSingle() - 1);
        void Ball(float x, float high, float radius) =>
            PaintSphere(foot + new Vector2(x, -high) * r.Width, radius * r.Width, White, Vector3.Lerp(blue, White, 0.15f + 0.5f * high));
        // Heavy lumps thrown up and outwards, smaller the further they flew, in front of them the thick column.
        for (var i = 0; i < 8; i++)
        {
            var (side, high) = ((i % 2 == 0 ? 1 : -1) * (0.4f - 0.035f * i) * Uneven(0.12f), (0.3f + 0.055f * i) * Uneven(0.15f));
            for (var lump = 1; lump <= 5; lump++)
            {
                var t = lump / 5f;
                Ball(side * t * Uneven(0.06f), high * t * (1.9f - 0.9f * t), 0.1f * (1 - 0.62f * t) * Uneven(0.25f));
            }
        }
        for (var i = 0; i < 22; i++)
        {
            var t = i / 21f;
            Ball(0.075f * (1 - 0.5f * t) * (2 * random.NextSingle() - 1), 0.74f * (1 - t), (0.04f + 0.062f * t) * Uneven(0.25f));
        }
        for (var i = 0; i < 11; i++)
        {
            var x = i / 10f * 2 - 1;
            Ball(0.33f * x, 0.02f + 0.03f * (1 - x * x), (0.085f - 0.05f * MathF.Abs(x)) * Uneven(0.15f));
        }
    }

    public byte[] ToBytes()
    {
        var bytes = new byte[m_pixels.Length * 4];
        for (var i = 0; i < m_pixels.Length; i++)
        {
            for (var c = 0; c < 4; c++)
                bytes[i * 4 + c] = (byte)(Math.Clamp(m_pixels[i][c], 0, 1) * 255 + 0.5f);
        }
        return bytes;
    }
}
