/*
 * Drives the battle screen through countdown, fight, sinking, return and result, and checks what
 * it shows on the way. Play queues the steps: server messages change the battle, the wait after
 * them gives the screen time, and checks with no wait read labels, cards and icons by their path
 * under the HUD. State carries over from step to step, so the effects told by TellBuffs are what
 * SeeWhomItBreaks judges, and a ship must be sunk before her return can be checked. Moving a step
 * or changing a wait can therefore upset checks further down.
 */
using Zorth.Client.Audio;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Results;
using Zorth.Client.Social.Friendships;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Phase = Zorth.Proto.ArenaState.State;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Scenes;

/// <summary>The battle's screen through all phases of a skirmish, as the server's words drive it.</summary>
public sealed class BattleScreen : SampleBattle
{
    private static Label Text(string path) => Hud.Find(path)!.Require<Label>();

    private static Boat ShipOf(uint player) => InstanceController.Instance!.Boats[player];

    /// <summary>
    /// A captain's mark on the chart is named after the captain; its place is local to the chart,
    /// so just differences between two marks are of use.
    /// </summary>
    private static Vector2 OnChart(string name)
    {
        var place = Hud.Find("Map/" + name)!.Transform.LocalPosition;
        return new Vector2(place.X, place.Y);
    }

    /// <summary>
    /// Single fails on a missing card as well as on a second one of the same name, so a card left
    /// over from an old ship would show up here.
    /// </summary>
    private static SceneObject CardOf(string name) =>
        Engine.Scenes.FindAll<StatusBarPlayerIndicator>().Single(card => card.Object.Find("Plate/Name")!.Require<Label>().Text == name).Object;

    protected override void Begin()
    {
        // The ear goes on the camera itself; the starboard step below holds the listener's right
        // against this camera's view.
        SimpleCamera.Instance!.Object.AddComponent<AudioEar>();
        TellSkills("DECK_GUN_R1_E1", "RATTLE_GUN_R2_E1", "TORPEDO_R3_E1", "PATCH_KIT_R4_E1", "FULL_STEAM_R5_E1");
    }

    protected override void Play()
    {
        Then("countdown", () => TellPhase(Phase.PRE_BATTLE, 8), 1.5f);
        Then("the countdown shows", () => Assert.True(Hud.Find("Countdown/Shown")!.Active && !Hud.Find("Controls")!.Active), 0);
        Then("battle", () =>
        {
            TellPhase(Phase.BATTLE, 167);
            Tell(new ScoreChange { team = 1, score = 5 });
            Tell(new ScoreChange { team = 2, score = 3 });
        }, 2);
        Then("the clock and the scores run", () =>
        {
            // 167 seconds are 2:47, and after the wait of 2 the clock should stand near 2:45.
            // Comparing as text works because the times have the same length.
            Assert.InRange(Text("Top/Clock/Time").Text, "2:40", "2:46");
            Assert.Equal(("5", "3"), (Text("Top/Clock/OwnKills/Value").Text, Text("Top/Clock/OtherKills/Value").Text));
            Assert.True(Hud.Find("Controls")!.Active);
        }, 0);
        Then("on the chart everybody lies where they are", () =>
        {
            var (own, ship) = (OnChart("Marlow"), ShipOf(Own).Transform.Position);
            // Samples one mate and two ships of the other side instead of going through them all.
            foreach (var other in new uint[] { 2, 6, 10 })
            {
                // The world's X and Z are held against the chart's X and Y without any turning, so
                // this also demands that the chart doesn't rotate with the ship.
                var (way, shown) = (ShipOf(other).Transform.Position - ship, OnChart(ShipOf(other).Player.Name) - own);
                // Compares directions and not distances: a dot product above 0.95 allows about 18
                // degrees between the two.
                Assert.True(Vector2.Dot(Vector2.Normalize(new Vector2(way.X, way.Z)), Vector2.Normalize(shown)) > 0.95f,
                    $"{ShipOf(other).Player.Name} lies {way} from the own ship, and is shown {shown} from it");
            }
        }, 0);
        Then("what is seen to starboard is heard there", () =>
        {
            var eye = SimpleCamera.Instance!.Camera!;
            // The point lies 5 ahead of the eye and one step to the listener's right. The middle
            // of the view is 0.5, so a mirrored ear would put it below that and fail.
            Assert.True(eye.WorldToViewport(eye.Transform.Position + eye.Transform.Forward * 5 + SoundEvents.Listener.Right).X > 0.55f);
        }, 0);
        // Has to come before the own ship is hit, or the glow from that hit would spoil the check
        // that follows.
        Then("others are hit", () => TellHit(4, -100, 7), 0.1f);
        Then("the edges stay dark", () => Assert.False(Hud.Find("Edges/Glow")!.Active), 0);
        Then("hits", () =>
        {
            TellHit(6, -1240, Own, true);
            TellHit(6, -386, 3);
            TellHit(4, -9000, 7);
            TellHit(8, -6000, 2);
            // Of these hits this is the one that takes health from the own ship, and so the one
            // that must light the edges.
            TellHit(Own, -3500, 6);
            TellHit(3, 320, 4);
        }, 0.5f);
        Then("the edges glow for the own one", () => Assert.True(Hud.Find("Edges/Glow")!.Active), 0);
        Then("effects", TellBuffs, 0.6f);
        Then("a darker ground than the ring that runs out on it", () =>
        {
            var icons = Engine.Scenes.FindAll<BuffIcon>();
            // Two hull screens, four perks on two ships each and one listing make 2 + 8 + 1 = 11.
            Assert.Equal(11, icons.Count);
            // The lower bound keeps out a black ground; with a ring of brightness 2.5, the ground
            // may reach 1.5.
            Assert.All(icons, icon => Assert.InRange(Brightness(icon.Object), 0.1f, 0.6f * Brightness(icon.Object.Find("Ring")!)));
        }, 0);
        Then("one lists", SeeWhomItBreaks, 0);
        // Amount 0 leaves the hit points alone and moves the stored charge: 120 of 300 first, then
        // 0, which plays the strike.
        void Charge(float stored) => Tell(new HealthChange { object_id = Own, amount = 0, chargeback_stored = stored, chargeback_cap = 300 });
        Then("a charge is stored", () => Charge(120), 0.3f);
        Then("and strikes back", () => Charge(0), 0.25f);
        Then("sunk", () =>
        {
            TellDeath(9, Own, "DECK_GUN_R1_E1");
            TellDeath(2, 7, "TORPEDO_R3_E1");
            // Due in 3 seconds; after this step's wait of 1 about 2 are left, so the card should
            // read "1" or "2".
            Tell(new PlayerRespawnTime { player_id = 2, frame_id = FrameIn(3), total_frames = 300 });
            Tell(new Emote { sender = 3, action = Emote.Action.HELP, sequence = 1 });
            Tell(new Emote { sender = 4, action = Emote.Action.ATTACK, target_boat = 7, sequence = 2 });
            Tell(new AchievementProgress { achievement_id = StaticData.Achievements.Data.First(a => (int)a.Group == 4).ID });
        }, 1);
        Then("who sank whom, in the colour of whose gain it is", () =>
        {
            // Sorted by the killer's name, so it doesn't matter which line was found first: Marlow
            // comes before Vexa.
            Assert.Equal([(HUDMessage.PlayerColor, "Marlow", "Dunlin"), (HUDMessage.EnemyColor, "Vexa", "Fenwick")],
                Engine.Scenes.FindAll<KillMessage>().Select(line => (line.Object.Find("Killer")!.Require<Label>()))
                    .Select(killer => (killer.Colour, killer.Text, killer.Object.Parent!.Find("Killed")!.Require<Label>().Text)).OrderBy(line => line.Item2));
            Assert.InRange(CardOf("Fenwick").Find("Card/Respawn/Ring/Seconds")!.Require<Label>().Text, "1", "2");
        }, 0);
        // Adds 2 seconds to the 1 already waited, which brings the battle to the respawn time told
        // above.
        Then("her captain waits", () => { }, 2);
        Then("and comes back", () =>
        {
            // The wreck and the new ship share the id 2, so the old one has to go before the new
            // one is told.
            Tell(new RemoveBoat { object_id = 2 });
            TellShip(2, HitPoints);
        }, 0.5f);
        Then("her card is whole", () =>
        {
            var card = CardOf("Fenwick");
            Assert.False(card.Find("Card/Respawn/Ring")!.Active || card.Find("Card/Sunk")!.Active);
            // A fill of 1 is full health, and an alpha of 1 means that the ship's picture is no
            // longer faded.
            Assert.Equal((1, 1), (card.Find("Card/Health/Now")!.Require<Image>().Fill, card.Find("Card/Ship")!.Require<Image>().Colour.A));
        }, 0);
        // Leaves a fresh loss on the health bar just before the sinking, so that the check after
        // the return has something to find if it isn't cleared.
        Then("the last hit", () => TellHit(Own, -388, 6), 0.2f);
        Then("own ship sunk", () =>
        {
            TellDeath(Own, 6, "RATTLE_GUN_R2_E1");
            Tell(new PlayerRespawnTime { player_id = Own, frame_id = FrameIn(9.4f), total_frames = 300 });
        }, 1);
        Then("no controls, no way out but to wait", () => Assert.True(!Hud.Find("Controls")!.Active && !Hud.Find("Exit")!.Active && Hud.Find("Respawn/Ring")!.Active), 0);
        Then("she comes back", () =>
        {
            // Comes about a second after the sinking, though the respawn was told for 9.4: the
            // server's messages bring her back, not the timer.
            Tell(new RemoveBoat { object_id = Own });
            TellShip(Own, HitPoints);
        }, 0.5f);
        Then("without the old ship's losses", () => Assert.True(Hud.Find("Health")!.Active && !Hud.Find("Health/Change")!.Active), 0);
        Then("a hit", () => TellHit(Own, -388, 6), 0.1f);
        Then("mended at once", () => TellHit(Own, 388, 4), 0.1f);
        // The two amounts must be summed before they are shown: -388 + 388 = 0, and for 0 the
        // label stays empty.
        Then("changes nothing", () => Assert.Equal("", Text("Health/Change").Text), 0);
        ThenItEnds();
        Then("the result takes over", () =>
        {
            TellPhase(Phase.POST_BATTLE, 60);
            var result = new ArenaResult { result = ArenaResult.Result.VICTORY, xp = 120 };
            // Takes sides and captains from the running match, so the result names the same ten
            // users.
            foreach (var side in PlayedMap.ArenaInfo!.teams)
            {
                var team = new ArenaResult.Team { score = 3 };
                team.players.AddRange(side.players.Select(p => new ArenaResult.Player { user_id = p.user_id, health = 100, damage_done = 2400 }));
                result.teams.Add(team);
            }
            Tell(result);
        }, 1.5f);
        // The HUD has to be there still and be switched off; a missing one fails the check.
        Then("the screen is gone", () => Assert.True(CombatHUD.Instance is { IsOn: false } && Engine.Scenes.FindOne<ArenaResultsUI>() != null), 0);
        Then("a picture to share", () =>
        {
            // The results screen must be gone at once, because the count below runs in the same
            // step and is meant for the ten rows of the picture to share.
            Engine.Scenes.FindOne<ArenaResultsUI>()!.Object.DestroyNow();
            ShareResults.Share(null);
            Assert.Equal(10, Engine.Scenes.FindAll<ResultPlayerStats>().Count);
        }, 1);
        Then("it is offered", () => Assert.NotNull(Engine.Scenes.FindOne<ShareDialog>()), 0);
    }

    /// <summary>
    /// Adds up the three parts, from 0 for black to 3 for white; alpha is left out.
    /// </summary>
    private static float Brightness(SceneObject shown)
    {
        var colour = shown.Require<Image>().Colour;
        return colour.R + colour.G + colour.B;
    }

    private void TellBuffs()
    {
        var id = 1u;
        var screen = StaticData.Effects.Data.Find(e => e.BuffPerk == "HULL_SCREEN")!.ID!.Value;
        // Both screens go to mates, with the own captain as their source.
        foreach (var ship in new uint[] { 3, 4 })
            Tell(new NewBuff { id = id++, target_player = ship, source_player = Own, start_time = FrameIn(0), duration = 300, effect_id = screen });
        foreach (var name in (string[])["HARPOONED", "NETTED", "STUNNED", "FULL_STEAM"])
        {
            // A perk missing from the data is skipped here without a word, but the count of 11
            // icons then fails.
            if (StaticData.Effects.Data.Find(e => e.BuffPerk == name) is not { } effect)
                continue;
            Tell(new NewBuff { id = id++, target_player = Own, start_time = FrameIn(0), duration = 300, effect_id = effect.ID!.Value });
            // The same effect goes to ship 7 with the own captain as source, so friend and foe
            // both show it.
            Tell(new NewBuff { id = id++, target_player = 7, source_player = Own, start_time = FrameIn(0), duration = 240, effect_id = effect.ID!.Value });
        }
        Tell(new NewBuff { id = id, target_player = 7, source_player = Own, start_time = FrameIn(0), effect_id = EffectRow.Get("MATCH.LISTING").ID!.Value });
    }

    /// <summary>The breaker's heavy burst is for ships that list.</summary>
    private static void SeeWhomItBreaks()
    {
        var gun = new Skill(new SkillData { player_id = Own, skill_id = SkillRow.Get("BREAKER_GUN")!.SkillID!.Value });
        var heavy = new Effect(gun, new SkillEffect { effect_id = EffectRow.Get("BREAKER_GUN.BREAK").ID!.Value });
        // Ship 7 alone was given MATCH.LISTING by TellBuffs, so this fails if it runs before that
        // or if the burst also takes ships that don't list.
        Assert.Equal([7u], InstanceController.Instance!.Boats.Values.Where(boat => heavy.CheckConditions(null, boat)).Select(boat => boat.Player.ID));
    }
}
