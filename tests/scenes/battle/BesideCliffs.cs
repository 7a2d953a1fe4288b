/*
 * Places the own ship close to a rock on the map "shark-fins", with one enemy west of her and the
 * rest off to the north-east. PlaceOf turns those map places into offsets from the first start
 * point. Play then looks west and checks that both ships stay in the picture and that the enemies
 * behind the camera get separate arrows. The steps build on each other, since the checks rely on
 * the view turned before them.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Rules.Maps;
using Phase = Zorth.Proto.ArenaState.State;
using Vector2 = System.Numerics.Vector2;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Scenes;

/// <summary>Under a tall rock, where one takes cover: the camera stands in it, and still the own ship and whom she aims at are in sight.</summary>
public sealed class BesideCliffs : SampleBattle
{
    /// <summary>The rock lies to the east, the enemy to the west.</summary>
    private static Vector2 Cover => new(1, 6);

    protected override string Map => "shark-fins";

    private static SailCameraController View => InstanceController.Instance!.CurrentPlayerBoat!.Require<SailCameraController>();

    protected override (float Ahead, float Aside) PlaceOf(int i)
    {
        // The wanted way in map axes is turned into the ship's own by the start heading. At
        // heading 0, ahead is Y and aside is X; at 90 degrees sin is 1 and cos 0, so ahead is X
        // and aside is -Y.
        var start = MapFiles.Load(Map)!.Starts[0]!.Value;
        var way = Cover + (i == 0 ? Vector2.Zero : i == 5 ? new(-7, 0) : new(i * 3 + 20, 20)) - start.Place;
        var (sin, cos) = MathF.SinCos(start.Heading * MathF.PI / 180);
        return (way.X * sin + way.Y * cos, way.X * cos - way.Y * sin);
    }

    protected override void Begin() => TellSkills("DECK_GUN_R1_E1");

    protected override void Play()
    {
        Then("battle", () => TellPhase(Phase.BATTLE, 100), 1);
        Then("the rock is astern", () => View.LookAtDirection(-Vector3.UnitX), 2.5f);
        Then("both are in the picture", () =>
        {
            // Land is only built where somebody looks.
            if (MapWorld.Current?.Land == null)
                return;
            foreach (var ship in (uint[])[Own, 6])
            {
                var seen = Camera.Main!.WorldToViewport(InstanceController.Instance!.Boats[ship].Transform.Position);
                Assert.InRange(seen.X, 0.2f, 0.8f);
                Assert.InRange(seen.Y, 0.1f, 0.9f);
            }
        }, 0);
        Then("four enemies astern have an arrow each", () =>
        {
            var arrows = PlayerIndicators.Instance!.Object.GetAllInChildren<PlayerIndicator>().Select(sign => sign.Object.Find("Arrow")!).Where(arrow => arrow.Active).ToList();
            Assert.Equal(4, arrows.Count);
            // Each pair must lie more than 50 apart, or the arrows would cover one another; an
            // arrow compared with itself is let through.
            Assert.All(arrows, one => Assert.All(arrows, other => Assert.True(one == other || Vector3.Distance(one.Transform.LocalPosition, other.Transform.LocalPosition) > 50)));
        }, 0);
        for (var i = 1; i < 4; i++)
            Then($"turned by {i * 90}", () => View.RotateYaw(90), 2);
    }
}
