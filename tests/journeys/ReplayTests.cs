using Zorth.Client.Accounts;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Links;
using Zorth.Client.Meta.Results;
using Zorth.Client.Platform;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

/// <summary>A battle, fought and then watched again from the log book.</summary>
public sealed class ReplayTests
{
    private static bool IsHome => PlayedMap.IsHub && InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive();

    [Fact]
    public void ABattleIsFoughtAndWatchedAgain()
    {
        var folder = Directory.CreateTempSubdirectory("gullwake-replay").FullName;
        using var journey = new Journey(Path.Combine(folder, "practice.json"), frameSeconds: 1 / 30f);
        journey.Server.Account.Get<ProfileState>().IsNamed = true;
        journey.ReachHarbour();
        var session = journey.Server.Realtime.Sessions.Single();
        var battle = new BattleMap(session, StaticData.Maps.First(map => map.Type == Data.MapType.Type.ARENA), BattleRules.Ranked, null);
        session.MoveToMap(battle);
        journey.Server.Add(battle);
        journey.Until(() => ArenaController.Instance?.ArenaResult != null, "The end of the battle", 500);
        byte[] Tables() => [.. ArenaController.Instance!.ArenaResult!.teams.SelectMany(Serializer.ToBytes)];
        var fought = Tables();
        PlayedMap.Exit();
        journey.Until(() => IsHome, "The harbour again", 60);

        DialogManager.Instance!.PopAllDialogs();
        Doors.Open("log");
        journey.Until(() => BattleLogController.Instance!.Entries.Count == 1, "The log");
        BattleLogController.WatchReplay(BattleLogController.Instance!.Entries[0].battle_id);
        journey.Until(() => ArenaController.Instance is { IsBattleState: true }, "The replay", 90);
        Assert.True(PlayedMap.PlayerIsObserver);
        var own = session.Account.Get<ProfileState>().UserId;
        Assert.Equal(own, PlayedMap.PreferredPlayerToObserve);
        var ships = InstanceController.Instance!.Boats.Values.Where(boat => boat.Player.ID != own).ToDictionary(boat => boat, boat => boat.Transform.Position);
        journey.Loop.Run(6);
        Assert.All(ships, ship => Assert.True(ship.Key.IsAlive() && (ship.Key.Transform.Position - ship.Value).Length() > 1));
        var music = "";
        void Hear(string name, SoundAction action, SceneObject? owner, string? plays) => music = name.StartsWith("music/result", StringComparison.Ordinal) ? name : music;
        SoundEvents.Posted += Hear;
        journey.Until(() => Scenes.FindOne<ArenaResultsUI>() != null, "The results", 500);
        SoundEvents.Posted -= Hear;
        Assert.Equal(ArenaController.Instance!.ArenaResult!.winning_team == PlayedMap.PlayerTeam ? "music/result_victory" : "music/result_no_victory", music);
        Assert.Equal(fought, Tables());
        PlayedMap.Exit();
        journey.Until(() => IsHome, "Home", 60);

        // A friend's link starts the game and leads there.
        var tag = Serializer.Parse<BattleInfo>(journey.Server.Account.Get<BattleLogState>().Battles[0].Info).tag;
        LaunchURL.URL = ReplayLink.Make(tag, PlayerName.Tag);
        AppController.Instance!.Reboot();
        journey.Until(() => Bootstrap.Instance?.Status != Bootstrap.State.DONE, "The new start");
        journey.Until(() => ArenaController.Instance is { IsBattleState: true } && PlayedMap.PlayerIsObserver, "The replay by its link", 120);
        Assert.Equal(own, PlayedMap.PreferredPlayerToObserve);
        Assert.Empty(journey.Errors);
        Directory.Delete(folder, true);
    }
}
