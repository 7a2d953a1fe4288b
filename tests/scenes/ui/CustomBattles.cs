/*
 * Walks through a custom battle's room in the hub, as its host and then as a guest. Play sets up
 * the controllers, an inventory and the hub, and after that mixes messages told as the server
 * would send them with taps, drags and direct calls to LobbyController. Card, Member and Room
 * build the data for those messages, with a new room on each call, so a step can change its copy
 * before it is told. The figures are looked up at the moment a step needs them.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Meta.Crews;
using Zorth.Client.Meta.Lobbies;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using State = Zorth.Proto.LobbyMember.State;

namespace Zorth.Scenes;

/// <summary>A battle by the player's own rules: the room, its rules, whom to invite, and the same as a guest.</summary>
public sealed class CustomBattles : GameScene
{
    /// <summary>
    /// The player's id and the first of eight in a row: 900 to 907 belong to s_names in order.
    /// </summary>
    private const uint Me = 900;

    private static readonly string[] s_names = ["Marlow", "Hollis", "Brisk", "Vexa", "Old Tally", "Dunlin", "Nook", "Fenwick"];

    /// <summary>
    /// The id has to be from 900 to 907, as it chooses the name. 903, for example, is Vexa, level
    /// 15, badge 3, with the tag SALT.
    /// </summary>
    private static MemberInfo Card(uint id) => new()
    {
        id = id,
        name = s_names[id - Me],
        country = 'F' + ('I' << 8),
        captain_level = 12 + id % 10,
        badge = id % 5,
        infamy = 1400,
        guild_name = "Salt and Tide",
        guild_tag = id % 2 == 0 ? "TIDE" : "SALT",
    };

    /// <summary>
    /// Takes a place in s_names, not an id. Team 0 watches, 1 and 2 fight.
    /// </summary>
    private static LobbyMember Member(uint number, uint team, State state) => new() { info = Card(Me + number), team = team, state = state };

    /// <summary>
    /// Member 0 is the player. Members 0 to 5 are in the two teams, 6 and 7 in neither.
    /// </summary>
    private static Lobby Room(uint host) => new()
    {
        lobby_id = 7,
        creator = Card(host),
        capacity = 12,
        map_id = StaticData.Maps.First(map => map.FileName == "windmill").ID,
        rules = new ArenaRules { match_type = Data.MatchType.Type.CUSTOM, capture = true, time_limit = 9000, kill_limit = 6, respawn_timer = 240 },
        players =
        {
            Member(0, 1, State.NotReady), Member(1, 2, State.Ready), Member(2, 1, State.Ready), Member(3, 2, State.Ready), Member(4, 1, State.NotReady),
            Member(5, 2, State.InvitePending), Member(6, 0, State.NotReady), Member(7, 0, State.Offline),
        },
    };

    protected override void Play()
    {
        Connect();
        var world = SceneObject.Create("Instance");
        var inventory = world.AddComponent<InventoryController>();
        world.AddComponent<CrewController>();
        world.AddComponent<EventController>();
        PlayedMap.SetCurrentMap(new LoadMap { map_id = 1, self_client_id = Me });
        Captain.Level = 17;
        var owned = new Inventory { slots = 60 };
        owned.items.Add(new Item { transient_id = 1, type = BaseItemRow.GetRow<BaseItemRow>("SHIP_SHOOTER")!.ID, context = 0, index = -2 });
        owned.items.Add(new Item { transient_id = 2, type = BaseItemRow.GetRow<BaseItemRow>("DECK_GUN_R1_E1")!.ID, context = 0, index = 0 });
        inventory.Receive(owned);
        // The hub brings dialogs of its own, found under Layers/Dialogs below, so the scene's are
        // taken away first.
        Dialogs.Parent!.DestroyNow();
        var hub = Content.Load<SceneObject>("Hub")!.CopyDetached();
        Engine.Scenes.Add(hub);
        hub.Find("Harbour/Ship")!.Active = hub.Find("Harbour/TopBar")!.Active = false;
        // Hides the static method of the same name within Play, which is why the message builder
        // is called as CustomBattles.Room.
        SceneObject Room(string path) => hub.Find("Views/Lobby/" + path)!;
        var lobby = LobbyController.Instance!;

        Then("somebody asks the player along", () => Tell(new LobbyInvite { lobby_id = 5, sender = Card(Me + 3), invitee = new LobbyMember { info = Card(Me) } }), 0.3f);
        Then("not now", () => Tap(hub.Find("Harbour/LobbyInvitation/Balloon/No")!), 0.3f);
        // Declining has to take away the balloon and the waiting invitation behind it.
        ThenSee("the question is gone", () => !hub.Find("Harbour/LobbyInvitation/Balloon")!.Active && lobby.CountWaitingInvitations == 0);
        Then("the battle menu", () => Doors.Open("battle-menu"), 0.5f);
        Then("a room of one's own", () => Tap(hub.Find("Layers/Dialogs/BattleMenu/Modes/Custom")!), 0.2f);
        Then("it opens", () => Tell(CustomBattles.Room(Me)), 0.5f);
        // Members 1, 2 and 3 are ready, out of 0 to 4. Member 5 has a place in a team but is still
        // invited, and so doesn't count.
        ThenSee("five fight, two of them ready", () => Room("Bottom/Ready/Row/Count").Require<Label>().Text == "3 / 5" && Room("Left/Size").Require<Label>().Text == "3 / 5");
        // The id belongs to nobody in the room; the message must not upset what follows.
        Then("somebody who isn't there is ready", () => Tell(new LobbyReady { lobby_id = 7, user_id = 4711, is_ready = true }));
        Then("to the other side", () => lobby.SetPlayerTeam(Me + 4, 2), 0.3f);
        // Whoever changes sides is put at the end of the new team.
        ThenSee("they stand there", () => Room("Team2").Require<LobbyTeamArea>().Players[^1].ID == Me + 4);
        Then("the rules", () => Tap(Room("Board/Rules")), 0.5f);
        Then("ships come back", () => Tap(hub.Find("Layers/Dialogs/LobbyOptionsDialog/Rules/Respawns/Value")!), 0.3f);
        Then("apply them", () => Tap(hub.Find("Layers/Dialogs/LobbyOptionsDialog/Apply")!), 0.5f);
        // The respawns were switched on in the dialog; the kill limit is the one the room came
        // with, and must survive applying.
        ThenSee("they hold", () => lobby.Lobby!.rules is { respawns: true, kill_limit: 6, effects.Count: 4 });
        // Finds the first pale figure, which stands for an invited player who hasn't come. Throws
        // if there is none.
        SceneObject Awaited() => Engine.Scenes.FindAll<LobbyPlayer>().Select(player => player.Object).First(player => player.Require<ControlGroup>().Opacity < 1);
        Then("take who hasn't come yet", () => Press(Awaited()), 0.1f);
        Then("along", () => DragBy(Awaited(), new System.Numerics.Vector2(0, 300)), 0.1f);
        Then("and back", Release, 0.2f);
        // A figure that was dragged and let go has to take pointers again, or nobody could pick it
        // up a second time.
        ThenSee("who still hasn't come", () => Awaited().Require<ControlGroup>().TakesPointers);
        SceneObject Figure(uint id) => Engine.Scenes.FindAll<LobbyPlayer>().First(player => player.ID == id).Object;
        Then("take somebody else", () => Press(Figure(Me + 1)), 0.1f);
        Then("onto that place", () => Pointers.Move(900, Pointers.MiddleOf(Figure(Me + 5))), 0.1f);
        Then("and leave them there", Release, 0.2f);
        // Dropping one figure onto another must leave both with their own look: the invited one
        // pale, the one that was carried fully opaque.
        ThenSee("only who hasn't come is pale", () => Awaited() == Figure(Me + 5) && Figure(Me + 1).Require<ControlGroup>().Opacity == 1);
        Then("whom to invite", () => Tap(Room("Bottom/Invite")), 0.5f);
        ThenEscape();
        Then("back", () => { }, 0.5f);
        Then("alone", () =>
        {
            var room = CustomBattles.Room(Me);
            // Keeps the first member, who is the player, and drops the other seven.
            room.players.RemoveRange(1, room.players.Count - 1);
            Tell(room);
        });
        Then("and only watching", () => lobby.SetPlayerTeam(Me, 0), 0.5f);
        // With the player moved to team 0 nobody is left to fight, so a notice explains why, while
        // the ready button stays.
        ThenSee("why nothing begins", () => Room("Notice").Active && Room("Bottom/Ready").Active);
        // A full room replaces the small one, and puts the player back in team 1 as well.
        Then("the others are there", () => Tell(CustomBattles.Room(Me)), 0.5f);
        ThenSee("nothing is in the way", () => !Room("Notice").Active);
        Then("ready", () => Tap(Room("Bottom/Ready")), 0.5f);
        // The way back is locked while the player is ready, and the next step takes that back.
        ThenSee("nobody walks away from that", () => lobby.IsReady && !Room("Back").Require<ControlGroup>().Interactable);
        Then("not ready after all", () => Tap(Room("Bottom/NotReady")), 0.3f);
        Then("as a guest who watches", () =>
        {
            // Now the second member is the host. The player, still first in the list, is put among
            // the watchers while a battle is going on.
            var room = CustomBattles.Room(Me + 1);
            (room.players[0].team, room.is_game_ongoing) = (0, true);
            Tell(room);
        }, 0.5f);
        ThenSee("why the next one doesn't begin", () => Room("Notice").Active);
        ThenSee("a guest changes nothing", () => !Room("Bottom/Invite").Active && Room("Bottom/Spectate").Active && !Room("Board/Map").Require<ControlGroup>().Interactable);
        // Names the player's own id, so it clears the whole lobby and not just one figure.
        Then("the host takes the player out", () => Tell(new LobbyRemove { lobby_id = 7, user_id = Me }), 0.5f);
        ThenSee("the room is gone", () => lobby.Lobby == null && !Room("Back").ActiveInScene);
    }
}
