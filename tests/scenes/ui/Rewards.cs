/*
 * Shows rewards flying to their counter and effects that leave things as they found them. The
 * first half spawns pieces through EffectController and watches the Particles objects appear, make
 * the counter bounce and disappear. The second half disables a flash, a lamp and a throbbing ship,
 * whose disabling has to restore colour or size.
 */
using System.Numerics;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>Gold flies to its counter, and things that pulse and turn.</summary>
public sealed class Rewards : GameScene
{
    private int m_bounces;

    protected override void Play()
    {
        Add("rewards");
        // Hooked up before anything is spawned, so that no bounce is missed. Other states add 0.
        Find<Animator>("Rewards/Gold/Icon").Entered += state => m_bounces += state == "Bounce" ? 1 : 0;
        Then("win some gold", () => EffectController.Instance!.Spawn(ResourceType.Type.SC_ITEM, new Vector2(Device.ScreenWidth / 2f, Device.ScreenHeight / 3f), 50_000), 0.4f);
        // The number of pieces is not the amount: 50000 gold flies as 14. Single also demands that
        // there is one group.
        ThenSee("14 pieces fly", () => Engine.Scenes.FindAll<Particles>().Single().Count == 14);
        Then("wait for them", () => { }, 1.6f);
        ThenSee("the counter bounced", () => m_bounces > 0);
        Then("wait a little longer", () => { }, 4);
        ThenSee("all is tidied up", () => Engine.Scenes.FindAll<Particles>().Count == 0);
        foreach (var (type, picture) in (ValueTuple<ResourceType.Type, string>[])[(ResourceType.Type.SC_UPGRADE_R2, "resources/upgrade_r2"), (ResourceType.Type.SC_EVOLVE_R2, "resources/evolve_r2")])
        {
            Then("win " + picture, () => EffectController.Instance!.Spawn(type, new Vector2(Device.ScreenWidth / 2f, Device.ScreenHeight / 3f), 10), 0.2f);
            // The group of the round before may still be in flight after 0.2 seconds, so the
            // newest is taken.
            ThenSee("that is what flies", () => Engine.Scenes.FindAll<Particles>().Last().Sprite == SceneAssets.Get<Sprite>(picture));
        }
        Then("stop the pulse", () => Find<UIFlash>("Rewards/Flash").Enabled = false);
        ThenSee("the colour is as before", () => Find<Label>("Rewards/Flash").Colour.A == 1);
        // White has a blue of 1, so less than 0.5 shows that the lamp is tinted.
        ThenSee("the lamp is neither red nor white", () => Find<Image>("Rewards/Lamp/Picture").Colour is { B: < 0.5f });
        Then("put the lamp out", () => Find<SinColorLerpper>("Rewards/Lamp").Enabled = false);
        ThenSee("it is white again", () => Find<Image>("Rewards/Lamp/Picture").Colour == Colour.White);
        Then("stop the throbbing", () => Find<SinScaler>("Rewards/Ship").Enabled = false);
        ThenSee("the size is as before", () => Find("Rewards/Ship/Picture").Transform.LocalScale == Vector3.One);
    }
}
