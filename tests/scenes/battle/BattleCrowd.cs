/*
 * Packs ten ships into a small patch, checks that the names still shown don't overlap, and then
 * lets two volleys of hits fall on the heap. PlaceOf makes the crowding that the name check needs.
 */
using Zorth.Client.Battle.Hud;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Scenes;

/// <summary>Ten ships in one heap, all under fire: every name must be legible, or gone.</summary>
public sealed class BattleCrowd : SampleBattle
{
    protected override string[] Names => ["Marlow", "Greta Wake", "Topsail", "Captain Fenwick", "Ysolde", "Harborough", "Vexa", "Old Tom Hollis", "Dunlin", "Maximilianovitch"];

    /// <summary>
    /// Ship 0 stays at the origin; the others lie 7 to 11.4 ahead and at most 2.2 to either side,
    /// e.g. ship 4 at (9.2, -0.55).
    /// </summary>
    protected override (float Ahead, float Aside) PlaceOf(int i) => i == 0 ? (0, 0) : (7 + i % 3 * 2.2f, (i - 5) * 0.55f);

    protected override void Begin() => TellSkills("DECK_GUN_R1_E1", "RATTLE_GUN_R2_E1", "TORPEDO_R3_E1", "PATCH_KIT_R4_E1", "FULL_STEAM_R5_E1");

    protected override void Play()
    {
        Then("battle", () => TellPhase(Phase.BATTLE, 167), 1.5f);
        Then("no two names cross", () =>
        {
            var signs = Engine.Scenes.FindAll<PlayerIndicator>().Where(sign => sign.ShownName != null).Select(sign => sign.ShownName!.Value).ToArray();
            // With ten ships, an upper bound of 9 means that at least one name has to give way.
            Assert.InRange(signs.Length, 5, 9);
            // Compares a sign with those after it, so a pair is tried once; shrinking both by 6
            // lets their edges touch.
            for (var i = 0; i < signs.Length; i++)
                Assert.DoesNotContain(signs[(i + 1)..], other => other.Grow(-6).Overlaps(signs[i].Grow(-6)));
        }, 0);
        Then("hits", () =>
        {
            for (var i = 0u; i < 8; i++)
                TellHit(6 + i % 5, -52 - (int)i * 31, i % 3);
            TellHit(6, -1240, Own, true);
            TellHit(3, 320, 4);
        }, 0.4f);
        Then("more hits", () =>
        {
            for (var i = 0u; i < 8; i++)
                TellHit(6 + i % 5, -52, i % 3);
        }, 0.4f);
    }
}
