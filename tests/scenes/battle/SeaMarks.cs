/*
 * Shows the marks and objects on the water around the own ship and checks that they come, stay in
 * place and go. Begin turns the movement indicator on and gives the ship a mortar; Play then
 * steers by keys, puts smoke and a buoy near the ship, and fires the mortar to see its mark appear
 * and vanish. The objects are kept in fields because later steps look at them again and Close has
 * to destroy them. Close also lets go of the keys and deletes the preference before the base takes
 * the battle down.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.SeaEffects;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Scenes;

/// <summary>What lies on the waves or rises from them: the way ahead, where a mortar falls, smoke, flotsam.</summary>
public sealed class SeaMarks : SampleBattle
{
    private const string Option = "controls.movement_indicator";

    private static PlayerBoat Ship => InstanceController.Instance!.CurrentPlayerBoat!;

    /// <summary>
    /// All three are null until their step has run. m_puff hangs from m_float and goes with it, so
    /// Close destroys just the other two.
    /// </summary>
    private SceneObject? m_smoke, m_float, m_puff;

    protected override void Begin()
    {
        ZorthPrefs.SetBool(Option, true);
        // The mortar comes first because Play fires without choosing a weapon and then expects a
        // mortar's mark.
        TellSkills("MORTAR_R2_E1", "DECK_GUN_R1_E1");
    }

    internal override void Close()
    {
        // The scene may be closed between the steps that press these keys and the one that lets
        // them go.
        Input.TellKey(Key.D, false);
        Input.TellKey(Key.W, false);
        ZorthPrefs.DeleteKey(Option);
        m_smoke?.DestroyNow();
        m_float?.DestroyNow();
        base.Close();
    }

    private static SceneObject Put(string name, Vector3 fromShip)
    {
        var made = new SceneObject(name);
        // fromShip is measured in the ship's own directions: (-2.5, 0.4, 5) is 5 ahead and 2.5 to
        // port. The object isn't tied to the ship and stays behind when she moves.
        made.Transform.Position = Ship.Transform.ToWorld(fromShip);
        return made;
    }

    protected override void Play()
    {
        Then("battle", () => TellPhase(Phase.BATTLE, 167), 0.5f);
        Then("hard over on the spot", () => Input.TellKey(Key.D, true), 0.3f);
        Then("and ahead", () => Input.TellKey(Key.W, true), 0.6f);
        Then("stop", () =>
        {
            Input.TellKey(Key.D, false);
            Input.TellKey(Key.W, false);
        }, 0.5f);
        Then("smoke and flotsam", () =>
        {
            m_smoke = Put("Smoke", new Vector3(-2.5f, 0.4f, 5));
            m_smoke.AddComponent<SmokePillar>();
            Engine.Scenes.Add(m_smoke);
            m_float = Put("Float", new Vector3(2, 0, 4));
            m_float.AddComponent<ModelRenderer>(r => r.Model = "buoy");
            m_float.AddComponent<FollowWater>();
            m_float.AddComponent<Decal>(d => d.SetRadius(1.5f));
            Engine.Scenes.Add(m_float);
            m_puff = Content.Load<SceneObject>("effects/Smoke")!.CopyDetached();
            m_puff.SetParent(m_float);
            m_puff.AddComponent<EffectBehaviour>();
        }, 4);
        Then("both are where they belong", () =>
        {
            var at = m_float!.Transform.Position;
            // The water is measured where the buoy is now, so the check holds on a moving sea:
            // FollowWater has to keep the buoy within 0.05 of the surface.
            Assert.Equal(SubdivisionWater.Instance!.Height(at.X, at.Z), at.Y, 0.05f);
            Assert.InRange(m_smoke!.Require<SmokePillar>().PointCount, 30, 50);
        }, 0);
        Then("the smoke ends", () => m_puff!.Require<EffectBehaviour>().Stop(), 6);
        // Nobody destroys the puff here: once stopped, the effect has to remove its own object.
        Then("nothing is left of it", () => Assert.False(m_puff.IsAlive()), 0);
        Then("a mortar's shell", () => Assert.True(Aiming.Instance!.Fire()), 0.3f);
        Then("its mark", () => Assert.NotNull(Engine.Scenes.FindOne<MortarHitArea>()), 3);
        Then("gone with the shell", () => Assert.Null(Engine.Scenes.FindOne<MortarHitArea>()), 0);
    }
}
