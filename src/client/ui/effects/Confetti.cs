/*
 * Creates its scraps once and keeps moving the same ones, working out position and rotation each
 * frame from their random traits, the rectangle's current size and the time.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Lets coloured scraps of paper fall through its rectangle; each starts again at the top.</summary>
public sealed class Confetti : Behaviour
{
    private static readonly Colour[] s_colours = [.. new[] { "#FFBA30", "#3E9BE9", "#EE5C42", "#7BE495", "#C56BE0", "#FAF6E8" }.Select(Colour.Parse)];

    [Bound] private int m_count = 40;
    private readonly List<Scrap> m_scraps = [];

    private sealed record Scrap(RectTransform Rect, float X, float Speed, float Phase, float Turn)
    {
        public float Fallen { get; set; }
    }

    protected override void OnCreate()
    {
        for (var i = 0; i < m_count; i++)
        {
            var scrap = SceneObject.Create("Scrap", Object, rect: true);
            scrap.Rect.SizeDelta = new Vector2(20, 34) * (0.7f + 0.6f * Chance.Dice.NextSingle());
            scrap.AddComponent<Image>(image => (image.Sprite, image.Colour, image.TakesPointers) = (Content.Load<Sprite>("ui/line"), s_colours[i % s_colours.Length], false));
            // X is a share of the width, and the speed a share of the whole fall per second, so
            // one fall takes about 4.5 to 8.3 seconds. The random start spreads the scraps over
            // the height at once.
            m_scraps.Add(new Scrap(scrap.Rect, Chance.Dice.NextSingle() - 0.5f, 0.12f + 0.1f * Chance.Dice.NextSingle(), Chance.Dice.NextSingle() * MathF.Tau, 1 + 2 * Chance.Dice.NextSingle())
            {
                Fallen = Chance.Dice.NextSingle(),
            });
        }
    }

    protected override void OnUpdate()
    {
        var size = Object.Rect.Rect.Size;
        foreach (var scrap in m_scraps)
        {
            // The remainder keeps the surplus: 0.98 plus 0.05 goes on at 0.03.
            scrap.Fallen = (scrap.Fallen + scrap.Speed * GameTime.Delta) % 1;
            var sway = MathF.Sin(scrap.Phase + GameTime.SinceSceneLoad * scrap.Turn);
            // The height runs from 0.55 to -0.55 of the rectangle, so around a central anchor the
            // jump back to the top happens outside its edges.
            scrap.Rect.AnchoredPosition = new Vector2(scrap.X * size.X + 30 * sway, (0.55f - scrap.Fallen * 1.1f) * size.Y);
            scrap.Rect.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, scrap.Phase + sway);
        }
    }
}
