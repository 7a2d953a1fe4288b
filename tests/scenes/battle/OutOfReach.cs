using Zorth.Client.Battle.Hud;
using Zorth.Engine;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Scenes;

/// <summary>Aiming at ships that the gun can't reach: words under the reticle say by how much.</summary>
public sealed class OutOfReach : SampleBattle
{
    protected override (float Ahead, float Aside) PlaceOf(int i) => i < 5 ? base.PlaceOf(i) : (23, (i - 7) * 2);

    protected override void Begin() => TellSkills("HARPOON_R1_E1");

    internal override void Close()
    {
        Input.TellKey(Key.Space, false);
        base.Close();
    }

    protected override void Play()
    {
        Then("battle", () => TellPhase(Phase.BATTLE, 167), 0.5f);
        Then("Space: aim", () => Input.TellKey(Key.Space, true), 0.8f);
        Then("too far", () => Assert.Contains("too far", Engine.Scenes.FindOne<TargetDistance>()!.Require<Label>().Text), 0);
    }
}
