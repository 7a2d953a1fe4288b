/*
 * Watches a battle as a guest who has no ship, and checks that the view follows whichever captain
 * is picked. AssertSide compares hulls, cards, signs and scores with the watched captain's team,
 * and AssertCard compares the card below with the player's data. TellNets keeps count in m_nets,
 * from which AssertSide works out how many icons a sign should carry. The second half of Play sets
 * the camera free, flies it by finger and by gamepad, and measures how far it went.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Scenes;

/// <summary>A guest without a ship watches the best captain, and whom else they like.</summary>
public sealed class BattleSpectator : SampleBattle
{
    /// <summary>
    /// The players are numbered 1 to 10, so 99 belongs to none of them and the guest has no ship.
    /// </summary>
    protected override uint Self => 99;

    private static string? Watched => ObserverCameraController.Current?.Boat?.Player.Name;

    /// <summary>Hulls, signs, the chart and the clock all take the side of whoever is watched.</summary>
    private void AssertSide(string watched, string ownScore, string otherScore)
    {
        Assert.Equal(watched, Watched);
        foreach (var boat in InstanceController.Instance!.Boats.Values)
        {
            // Friend means of the watched captain's team: the guest has no side of their own, so
            // the sides swap when the view passes to the other team.
            var isFriend = boat.Player.Team == ObserverCameraController.Current!.Boat!.Player.Team;
            Assert.All(boat.MeshRoot!.GetAllInChildren<ModelRenderer>(true), part => Assert.Equal(isFriend ? ModelRenderer.OwnTeam : ModelRenderer.OtherTeam, part.Team));
            var side = Hud.Find(isFriend ? "Top/Own/Ships" : "Top/Other/Ships")!;
            var card = Assert.Single(side.Children, card => card.Name == boat.Player.Name);
            Assert.Equal(boat.Player.Name == watched, card.Find("Card/Own")!.Active);
            var sign = boat.Require<PlayerIndicatorController>().Indicator!.Object;
            // A round of nets gives each boat one, so 10 / 10 = 1 icon after the first and 20 / 10
            // = 2 after the second. Icons lost or doubled by a change of view would show here.
            Assert.Equal(m_nets / InstanceController.Instance.Boats.Count, sign.GetAllInChildren<BuffIcon>(true).Count());
            var bar = Colour.Parse(isFriend ? "#3CC9B9" : "#F67A62");
            Assert.Contains(sign.GetAllInChildren<Image>(true), image => image.Colour == bar);
        }
        Assert.Equal((ownScore, otherScore), (Shown("Top/Clock/OwnKills/Value"), Shown("Top/Clock/OtherKills/Value")));
    }

    /// <summary>The card below shows all that the server has told of the captain.</summary>
    private static void AssertCard(string watched)
    {
        // Hides the method of the same name in the class and puts the card's path before the
        // label.
        static string Shown(string label) => BattleSpectator.Shown("Observer/Bar/Player/" + label);
        static Sprite? Picture(string image) => Hud.Find("Observer/Bar/Player/" + image)!.Require<Image>().Sprite;
        var player = PlayedMap.GetPlayer(watched)!;
        Assert.Equal((watched, $"{player.captain_level}", player.guild, $"{player.infamy}"), (Shown("Name"), Shown("Level/Label"), Shown("Guild"), Shown("Infamy")));
        // Stays null when no tier matches the player's border; the league's badge must then be
        // hidden.
        var league = StaticData.LeagueTiers.FirstOrDefault(tier => tier.TierID == player.border)?.LeagueNumber;
        var portrait = StaticData.BadgeLevels.Single(row => row.BadgeLevel == player.badge).Icon;
        Assert.Equal([Flags.Load(player.country, false), Sprite.Load(AssetPaths.CaptainIcons + portrait)], [Picture("Flag"), Picture("Portrait/Icon")]);
        Assert.Equal(league != null, Hud.Find("Observer/Bar/Player/League")!.Active);
        if (league != null)
            Assert.Equal(Sprite.Load($"leagues/league_{league}"), Picture("League/Icon"));
    }

    /// <summary>
    /// Counts the nets told so far and serves as the last buff id used, so ids go on rising from
    /// one round to the next.
    /// </summary>
    private uint m_nets;

    private void TellNets()
    {
        var net = StaticData.Effects.Data.First(e => e.BuffPerk == "NETTED").ID!.Value;
        // The source is the next player, with 10 going round to 1, so nobody nets themselves: 3 is
        // netted by 4, and 5 by 6.
        foreach (var boat in InstanceController.Instance!.Boats.Values)
            Tell(new Proto.NewBuff { id = ++m_nets, target_player = boat.Player.ID, source_player = boat.Player.ID % 10 + 1, start_time = FrameIn(0), duration = 300, effect_id = net });
    }

    private static string Shown(string label) => Hud.Find(label)!.Require<Label>().Text;

    protected override void Begin()
    {
        // Tells skills for all ten, since any of them may come to be watched.
        for (var player = 1u; player <= 10; player++)
            TellSkills(player, "DECK_GUN_R1_E1");
        // A newcomer has no league yet.
        PlayedMap.GetPlayer("Moss")!.border = 0;
    }

    protected override void Play()
    {
        // Set at once and not inside a step, so it holds from the first step on.
        DeveloperMode.IsOn = true;
        Then("countdown", () => TellPhase(Phase.PRE_BATTLE, 8), 0.5f);
        Then("battle", () => TellPhase(Phase.BATTLE, 100), 1);
        Then("the best captain", () =>
        {
            Assert.True(Watched == "Marlow" && Hud.Find("Exit")!.Active && !Hud.Find("Controls")!.Active);
            AssertCard("Marlow");
        }, 0);
        Then("sunk", () =>
        {
            // Sinks nobody: it gives each boat a net and team 2 its scores.
            TellNets();
            Tell(new Proto.ScoreChange { team = 2, score = 3 });
            // Ring points are kept apart from kills: the checks below expect "3" for team 2, not
            // 30.
            Tell(new Proto.CaptureState { scores = { new Proto.CaptureScore { team_index = 2, score = 30 } } });
        }, 0.5f);
        Then("seen from her side", () => AssertSide("Marlow", "0", "3"), 0);
        // Going back from Marlow leads over to the other team, which a guest may watch as well.
        Then("back", () => Tap(Hud.Find("Observer/Bar/Previous")!), 1);
        Then("nets again", TellNets, 0.2f);
        Then("the other side too, and all is seen from there", () =>
        {
            // The same scores as before, now with the places changed: team 2 has become the own
            // side.
            AssertSide("Moss", "3", "0");
            AssertCard("Moss");
        }, 0);
        Then("on to her mate", () => Tap(Hud.Find("Observer/Bar/Previous")!), 0.2f);
        Then("the mark goes along", () => AssertSide("Dunlin", "3", "0"), 0);

        // A key sets the camera free: the screen is clear, and a drag on its left half flies.
        var before = Vector3.Zero;
        Then("free", () => Input.TellKey(Key.C, true), 0.5f);
        // Works out the place when a step calls it: a quarter of the way across, so on the left
        // half, and shifted along the height by the pixels given.
        Vector2 Finger(float pixels) => new(Device.ScreenWidth * 0.25f, Device.ScreenHeight * 0.4f + pixels);
        Then("finger down", () =>
        {
            Assert.False(Hud.ActiveInScene);
            // Taken inside the step, when the camera is already free, as the distance flown is
            // measured from here.
            before = SimpleCamera.Instance!.PositionCurrent;
            Pointers.Press(901, Engine.Scenes.FindTagged("Backplane")!, Finger(0));
        }, 0.2f);
        // The finger moves once and is then held for a second; the flight goes on while it stays
        // away from where it was pressed.
        Then("fly", () => Pointers.Move(901, Finger(205)), 1);
        Then("land", () =>
        {
            Pointers.Release(901);
            Assert.InRange(Vector3.Distance(before, SimpleCamera.Instance!.PositionCurrent), 1.5f, 5);
            // The key was held during the whole flight; it has to come up before the next press
            // can count as a new one.
            Input.TellKey(Key.C, false);
        }, 0.3f);
        Then("watch again", () => Input.TellKey(Key.C, true), 1);
        Then("somebody is watched", () =>
        {
            Input.TellKey(Key.C, false);
            Assert.True(Hud.ActiveInScene && Watched != null);
        }, 0);

        Then("a gamepad flies as well", () =>
        {
            Input.TellGamepads(["Any"], [0, 1], []);
            // Noted just before the key frees the camera, so the measured way covers the whole
            // second of flight.
            before = SimpleCamera.Instance!.PositionCurrent;
            Input.TellKey(Key.C, true);
        }, 1);
        Then("land again", () =>
        {
            // Pad and key are let go before the distance is checked, so they don't stay held if
            // the check fails.
            Input.TellGamepads([], [], []);
            Input.TellKey(Key.C, false);
            Assert.InRange(Vector3.Distance(before, SimpleCamera.Instance!.PositionCurrent), 1.5f, 5);
        }, 0);
    }
}
