using Zorth.Engine;
using Rect = Zorth.Engine.Rect;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Client.Ui;

/// <summary>A picture with a flag on it that flies in the wind: a part of it moves in waves, more and more away from its left edge.</summary>
public sealed class FlutteringPicture : Graphic
{
    private const int Strips = 8;
    private const float Speed = 5, Waves = 6;

    [Bound] private Sprite? m_sprite;

    /// <summary>The upper left and lower right corner of the cloth and the sky around it, as shares of the picture.</summary>
    [Bound] private Vector2 m_from;
    [Bound] private Vector2 m_to;

    /// <summary>How far its end goes up and down, as a share of the picture's height.</summary>
    [Bound] private float m_height = 0.014f;

    public Sprite? Sprite
    {
        get => m_sprite;
        set
        {
            m_sprite = value;
            Redraw();
        }
    }

    protected override void OnUpdate() => Redraw();

    protected override void Build(UiMesh mesh)
    {
        if (m_sprite is not { Size: { X: > 0, Y: > 0 } natural })
            return;
        var size = natural * Math.Min(Rect.Rect.Width / natural.X, Rect.Rect.Height / natural.Y);
        // On whole pixels it is sharp.
        var min = Rect.Rect.Centre - size / 2;
        min = new Vector2(MathF.Round(min.X * mesh.Scale), MathF.Round(min.Y * mesh.Scale)) / mesh.Scale;
        var part = m_sprite.PictureFor(size * mesh.Scale).Part;
        if (part.Width <= 0)
            return;

        void Add(Vector2 from, Vector2 to)
        {
            var place = new Rect(min + new Vector2(from.X, 1 - to.Y) * size, (to - from) * size);
            mesh.AddQuad(place, new Rect(part.Min + from * part.Size, (to - from) * part.Size), Paint);
        }

        Add(Vector2.Zero, new Vector2(m_from.X, 1));
        Add(new Vector2(m_to.X, 0), Vector2.One);
        Add(new Vector2(m_from.X, 0), new Vector2(m_to.X, m_from.Y));
        Add(new Vector2(m_from.X, m_to.Y), new Vector2(m_to.X, 1));
        for (var i = 0; i < Strips; i++)
        {
            var (left, right) = (i / (float)Strips, (i + 1f) / Strips);
            Add(new Vector2(float.Lerp(m_from.X, m_to.X, left), m_from.Y), new Vector2(float.Lerp(m_from.X, m_to.X, right), m_to.Y));
            var corners = mesh.Corners[^4..];
            corners[0].Position.Y += LiftAt(left) * size.Y;
            corners[1].Position.Y += LiftAt(left) * size.Y;
            corners[2].Position.Y += LiftAt(right) * size.Y;
            corners[3].Position.Y += LiftAt(right) * size.Y;
        }
    }

    private float LiftAt(float way) => m_height * way * MathF.Sin(way * Waves - GameTime.SinceSceneLoad * Speed);
}
