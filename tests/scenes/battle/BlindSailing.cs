using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Scenes;

/// <summary>Who has aimed or looked abaft and sails on, with nobody to shoot at in view, soon sees again where the ship goes.</summary>
public sealed class BlindSailing : SampleBattle
{
    private static SailCameraController View => InstanceController.Instance!.CurrentPlayerBoat!.Require<SailCameraController>();

    protected override void Begin() => TellSkills("DECK_GUN_R1_E1");

    internal override void Close()
    {
        Input.TellKey(Key.W, false);
        base.Close();
    }

    protected override void Play()
    {
        Then("battle", () => TellPhase(Phase.BATTLE, 100), 1);
        Then("look abaft", () => View.RotateYaw(170), 3.5f);
        Then("at rest that is the player's business", () => Assert.False(View.LooksAhead), 0);
        Then("sail on", () => Input.TellKey(Key.W, true), 4.5f);
        Then("ahead again", () => Assert.True(View.LooksAhead), 0.5f);
    }
}
