/*
 * Shows two bars and a ring that fills by angle, changing their values step by step to be looked
 * at, without any assertion.
 */
using Zorth.Engine;

namespace Zorth.Scenes;

public sealed class Gauges : WidgetScene
{
    protected override void Play()
    {
        var health = Put("bar", "Health").Require<Gauge>();
        var experience = Put("bar", "Experience").Require<Gauge>();
        var ring = Put("icon", "Ring", new(200)).Require<Image>();
        ring.Sprite = Sprite.Load("ui/perkRing");
        ring.Filling = FillKind.Angle;
        health.Jump(1);
        experience.Jump(0.4f);
        Then("take a hit", () => health.Value = 0.6f, 0.2f);
        Then("what was lost drains", () => { }, 1);
        Then("show a gain", () => experience.Gain = 0.3f);
        for (var i = 1; i <= 4; i++)
        {
            // A fresh variable for each round, as the step reads it later: 0.22, 0.44, 0.66, then
            // 0.88.
            var share = i * 0.22f;
            Then($"the ring shows {share:0.00}", () => ring.Fill = share);
        }
    }
}
