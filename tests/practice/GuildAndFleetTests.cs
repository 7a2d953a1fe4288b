/*
 * Plays through what captains do together: founding, joining and leaving guilds, guild quests,
 * sailing with a mate, shared battles and surveys. Requests go through the practice player and are
 * checked by the answers, while the saved state and the world's guild register are often set
 * directly to reach a situation without playing up to it. Many answers are read one after another,
 * so the order in which the server sends them is part of what is tested. Configuration and
 * developer mode are static, and the tests that change them put them back in a finally block.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>Guild and fleet.</summary>
public sealed class GuildAndFleetTests
{
    [Fact]
    public void AGuildIsFoundedOnceForItsFeeAndLeftAgain()
    {
        using var player = new Player().InHarbour();
        player.Session.Account.Get<ProfileState>().Xp = 5000;
        var wallet = player.Session.Get<Wallet>();
        // Sends a founding that is expected to be refused and returns the reason; a founding that
        // succeeds sends no such error and so fails the test.
        GroupError.Code Fail(string name, string tag) => player.Ask<GroupError>(new GuildCreate { properties = new Group.Properties { name = name, tag = tag } }).error;
        Assert.Equal(GroupError.Code.NO_GROUP, player.Ask<GroupError>(new LeaveGroup { group_type = Group.Type.Guild }).error);
        // Pearls would make up for what is missing.
        wallet.Add(ResourceType.Type.HC, -wallet[ResourceType.Type.HC]);
        Assert.Equal(GroupError.Code.INSUFFICIENT_CURRENCY, Fail("The Long Tide", "TIDE"));
        // Adding the difference sets the balance to exactly 9000, whatever it was: from 250 it
        // adds 8750.
        wallet.Add(ResourceType.Type.SC_CREW, 9000 - wallet[ResourceType.Type.SC_CREW]);
        Assert.Equal(GroupError.Code.VALIDATION_FAILED, Fail("The Long Tide", "T<b"));
        // A founding refused for its tag costs nothing.
        Assert.Equal(9000, wallet[ResourceType.Type.SC_CREW]);

        var guild = player.Ask<GroupMembership>(new GuildCreate { properties = new Group.Properties { name = "The Long Tide", tag = "TIDE" } }).info;
        Assert.Equal(("The Long Tide", "TIDE", 1), (guild.properties.name, guild.properties.tag, guild.members.Count));
        // 9000 - 8200 = 800 is the fee.
        Assert.Equal(8200, wallet[ResourceType.Type.SC_CREW]);
        Assert.Equal(GroupError.Code.ALREADY_IN_GROUP, Fail("Another", "ANO"));
        // A new name is told to the guild by sending the membership again.
        Assert.Equal("Anna Teal", player.Ask<GroupMembership>(new SetName { name = "Anna Teal" }).info.members[0].name);
        player.Session.Account.Get<ProfileState>().Infamy = 120;
        // The player is the one member, so the guild's rating equals the player's own infamy.
        Assert.Equal(120u, player.Ask<GuildSearchResults>(new GuildSearch { partial_name = "The Long Tide" }).guilds.Single().rating);
        Assert.Equal(guild.Group, player.Ask<LeftGroup>(new LeaveGroup { group_type = Group.Type.Guild }).Group);
        // The next one begins without the first one's talk and cups.
        Assert.NotEqual(guild.Group, player.Ask<GroupMembership>(new GuildCreate { properties = new Group.Properties { name = "The Long Tide", tag = "TIDE" } }).info.Group);
        var world = player.Server.World;
        // The first captain is skipped to remain outside as the one to invite. The player already
        // has a place, so bringing in as many as MaxMembers is sure to fill the guild.
        foreach (var captain in world.Captains.Skip(1).Take((int)GuildRegister.MaxMembers))
            world.Guilds.MoveCaptain(captain.Id, world.Guilds.PlayersGuild!.Id);
        Assert.Equal("GROUP_FULL", player.Ask<GroupError>(new InviteToGroup { group_type = Group.Type.Guild, user = world.Captains[0].Id }).localization_id);
    }

    [Fact]
    public void TheGuildThatAsksStaysTheSameAndIsTold()
    {
        using var player = new Player().InHarbour();
        var me = player.Session.Account.Get<ProfileState>();
        (me.Xp, me.Infamy) = (5000, 300);
        player.Server.World.Guilds.Join(me.UserId, player.Server.World.Guilds.All.First());
        // Reads the latest list that was sent. No invitation gives null, and more than one would
        // throw, so a second guild asking at once fails the test too.
        StandingGroupRequests.Request? Invitation() => player.Heard.OfType<StandingGroupRequests>().Last().received_invites.SingleOrDefault();
        ulong? Asking() => Invitation()?.Group;
        player.Session.Get<Guilds>().EnterHub();
        player.Run(0.2);
        // A member of a guild is not invited by another.
        Assert.Null(Asking());
        player.Ask<LeftGroup>(new LeaveGroup { group_type = Group.Type.Guild });
        player.Run(0.2);
        var asking = Asking();
        Assert.NotNull(asking);
        // It is news, though others of the week's letters have been read.
        var invitedAt = Invitation()!.timestamp_utc;
        // The date has to be that of the leaving just now, with two seconds of tolerance.
        Assert.InRange(invitedAt, player.Server.World.Now.ToUnixTimeSeconds() - 2, player.Server.World.Now.ToUnixTimeSeconds());
        // Each new infamy could make another guild the better match. The one that has asked must
        // remain, and with its first date, or the same invitation would look like news at every
        // arrival.
        foreach (var infamy in (uint[])[700, 1100, 1500, 3000])
        {
            me.Infamy = infamy;
            player.Session.Get<Guilds>().EnterHub();
            player.Run(2);
            Assert.Equal((asking, invitedAt), (Asking(), Invitation()!.timestamp_utc));
        }
    }

    [Fact]
    public void WhileGuildsAreSwitchedOffNobodyIsSeenInOne()
    {
        using var player = new Player().InHarbour();
        var (me, world) = (player.Session.Account.Get<ProfileState>().UserId, player.Server.World);
        var guild = world.Guilds.All.First();
        world.Guilds.Join(me, guild);
        var mate = guild.Members.First(member => member.Id != me).Id;
        // The profile names a guild or leaves the field unset, and the flag tells which; it works
        // for the player and for other captains alike.
        bool IsSeen(uint captain) => player.Ask<PlayerProfile2>(new GetPlayerProfile2 { user_id = captain }).guild_nameSpecified;
        Assert.True(IsSeen(me) && IsSeen(mate));
        var before = StaticData.Config;
        // Rebuilds the table from its text with the one switch turned off. If the row were not
        // found in the text, nothing would change and the check below would fail.
        StaticData.Config = new DataTable<ConfigRow>(player.Server.GetTableText("config")!.Replace("ENABLE_GUILDS,,1,,TRUE", "ENABLE_GUILDS,,0,,FALSE"));
        try
        {
            Assert.False(IsSeen(me) || IsSeen(mate));
        }
        finally
        {
            // The table is static, so without this later tests would run with guilds switched off.
            StaticData.Config = before;
        }
        // Switching off hides the membership but does not end it.
        Assert.True(IsSeen(me));
    }

    [Fact]
    public void NoBoostIsSpentOnAFinishedQuest()
    {
        using var player = new Player().InHarbour();
        var (session, world) = (player.Session, player.Server.World);
        world.Guilds.Join(session.Account.Get<ProfileState>().UserId, world.Guilds.Find(100)!);
        var work = session.Account.Get<GuildQuestsState>();
        work.Boosts[GuildQuestBoostType.Type.NORMAL_SINGLE] = 2;
        var quests = session.Get<GuildQuests>().GuildWeekOf(GameDates.WeekOf(world.Now))!.OpenedBoards[^1];
        // Has to be an unfinished quest, since the first battle is meant to use a boost on it.
        work.Selected = [quests.First(task => !task.IsDone).Quest.ID];
        var duel = new Duel("DECK_GUN", 5);
        session.EndBattle(duel.Match, duel.Me);
        // One of the two boosts was spent on the battle.
        Assert.Equal(1u, work.Boosts[GuildQuestBoostType.Type.NORMAL_SINGLE]);
        session.Get<GuildQuests>().GetOrCreatePlayerWeek(GameDates.WeekOf(world.Now))!.Progress[work.Selected[0]] = 1_000_000;
        // The progress was written into the state from outside, so GuildQuests has to be told
        // before the next battle asks whether the quest is done.
        session.Get<GuildQuests>().Invalidate();
        session.EndBattle(duel.Match, duel.Me);
        // The same battle again leaves the second boost alone, because the selected quest is
        // finished by now.
        Assert.Equal(1u, work.Boosts[GuildQuestBoostType.Type.NORMAL_SINGLE]);
    }

    [Fact]
    public void WhoSailsWithSomebodyKeepsNobodyWaitingAndFightsForInfamyAmongEquals()
    {
        using var player = new Player().InHarbour();
        var (fleets, world) = (player.Session.Get<Fleets>(), player.Server.World);
        // One captain from league 1, where the player can take a mate along, and one from above
        // league 2, who is too far off for a battle for infamy.
        var (asking, far) = (world.OnlineCaptains.First(captain => captain.League.LeagueNumber == 1), world.OnlineCaptains.First(captain => captain.League.LeagueNumber > 2));
        fleets.ReceiveInvite(asking.Id);
        fleets.CreateFleet(far.Id);
        // Three messages follow in this order: the invitation that came in, its removal because
        // the player chose somebody else, and the new fleet.
        Assert.Equal(asking.Id, player.Get<FleetStateChange>().peer);
        // The pattern with var matches whatever comes; it merely gives the message a name, so that
        // two of its fields can be compared at once.
        Assert.Equal((asking.Id, FleetStateChange.Event.INVITE_REMOVED), player.Get<FleetStateChange>() is var gone ? (gone.peer, gone.@event) : default);
        player.Get<FleetStateChange>();

        player.Ask<MatchmakingCanceled>(new JoinMatchmaking());
        Assert.Equal(FleetStateChange.Event.LEAGUE_CHECK, player.Get<FleetStateChange>().@event);
        // Being refused for the league cancels the queue but keeps the fleet.
        Assert.Equal(far.Id, player.Get<FleetState>().fleet_peer);
        fleets.CreateFleet(asking.Id);
        // Somebody else says yes while the player waits for the battle.
        player.Ask<MatchmakingStats>(new JoinMatchmaking());
        // Changing the mate while in the queue must cancel the waiting, as the battle was sought
        // for the fleet before.
        fleets.CreateFleet(far.Id);
        player.Get<MatchmakingCanceled>();
        fleets.CreateFleet(asking.Id);
        player.Ask<LoadMap>(new JoinMatchmaking());
    }

    [Fact]
    public void DevelopersDrawOtherQuestsForTheGuildsBoardAndFinishThem()
    {
        DeveloperMode.IsOn = true;
        try
        {
            using var player = new Player(forDevelopers: true).InHarbour();
            player.Session.Account.Get<ProfileState>().Xp = 5000;
            player.Session.Get<Wallet>().Add(ResourceType.Type.SC_CREW, 9000);
            player.Ask<GroupMembership>(new GuildCreate { properties = new Group.Properties { name = "The Long Tide", tag = "TIDE" } });
            // Each call forces a new draw and returns the quests of the last board, so calling it
            // twice compares two draws.
            List<Quest> Draw() => player.Ask<GuildQuestState>(new DebugForceQuestBoardRefresh()).boards.Last().quests;
            Assert.NotEqual(Draw().Select(quest => quest.quest_type_id), Draw().Select(quest => quest.quest_type_id));
            var first = Draw()[0].quest_id;
            // A million is far more than the quest needs, so a single step completes it.
            Assert.Equal(first, player.Ask<QuestComplete>(new DebugAddQuestProgress { quest = first, amount = 1_000_000 }).quest_id);
        }
        finally
        {
            // Static as well, so it is switched off even when a check above has failed.
            DeveloperMode.IsOn = false;
        }
    }

    [Fact]
    public void ACaptainComesWhenAskedAndOnlyOneAtATime()
    {
        using var player = new Player().InHarbour();
        // One of those who are free and in the mood.
        var world = player.Server.World;
        // Two such captains are needed, as the second one is invited while the first is still the
        // mate.
        var willing = world.OnlineCaptains.Where(captain => captain.Activity == CaptainActivity.Harbour && captain.RandomValue("fleet", GameDates.DayOf(world.Now)) < 0.8f).ToList();
        var (first, second) = (willing[0].Id, willing[1].Id);
        (uint, FleetStateChange.Event) Next() => player.Get<FleetStateChange>() is var change ? (change.peer, change.@event) : default;
        // No captain to be had under id 5: the removal comes at once, without INVITE_SENT before
        // it.
        player.Send(new AddFleet { user_id = 5 });
        Assert.Equal((5u, FleetStateChange.Event.INVITE_REMOVED), Next());
        player.Send(new AddFleet { user_id = first });
        Assert.Equal((first, FleetStateChange.Event.INVITE_SENT), Next());
        Assert.Equal((first, FleetStateChange.Event.FLEET_CREATED), Next());
        // The old fleet is dissolved before the new invitation is reported; reading the messages
        // in the other order would fail here.
        player.Send(new AddFleet { user_id = second });
        Assert.Equal((first, FleetStateChange.Event.FLEET_REMOVED), Next());
        Assert.Equal((second, FleetStateChange.Event.INVITE_SENT), Next());
        // Withdrawn before the second captain has answered, so no FLEET_CREATED may come in
        // between.
        player.Send(new RemoveFleet { user_id = second });
        Assert.Equal((second, FleetStateChange.Event.INVITE_REMOVED), Next());
        player.Send(new AddFleet { user_id = first });
        Assert.Equal((first, FleetStateChange.Event.INVITE_SENT), Next());
        Assert.Equal((first, FleetStateChange.Event.FLEET_CREATED), Next());
        // Blocking the mate ends the fleet without a separate request.
        player.Send(new BlockFriend { user_id = first });
        Assert.Equal((first, FleetStateChange.Event.FLEET_REMOVED), Next());
    }

    [Fact]
    public void TheHarbourTellsWhatTheMateSailsInBattle()
    {
        using var player = new Player().InHarbour();
        var (world, session) = (player.Server.World, player.Session);
        // The captain with the highest ship is taken, so that the level shown is held down by the
        // player's ship and not by the mate's own.
        var mate = world.OnlineCaptains.MaxBy(captain => captain.Ships[0].Level)!;
        session.Get<Fleets>().CreateFleet(mate.Id);
        Assert.Equal(2u, player.Get<LoadoutState>().ship_level);
        // The player's ship grows, and the mate's with it.
        session.Get<PlayerInventory>().ActiveShip.Xp = 5;
        var told = player.Get<LoadoutState>();
        // Built just to read the fitting the mate would get; the player is not moved there.
        var battle = new BattleMap(session, StaticData.Maps.First(map => map.Type == MapType.Type.ARENA), BattleRules.Deathmatch);
        var sails = battle.Match.Fighters.Single(fighter => fighter.Id == mate.Id).Fitting;
        Assert.Equal((sails.Ship.ID, (uint)sails.Level), (told.ship_item, told.ship_level));
        Assert.Equal(sails.Items.Select(item => (int)item.TypeID), told.fitted_items.Select(slot => slot.item));
        // Without a level above the first 2, the comparison would also pass if nothing had grown.
        Assert.True(told.ship_level > 2);
    }

    [Fact]
    public void MatesComeAlongWhereThereAreSides()
    {
        using var player = new Player().InHarbour();
        var battles = player.Heard.OfType<AddEvent>().Select(added => added.client_data.game_mode_data!).ToList();
        // At least one battle without sides has to be among them, or the rule below would be
        // tested on one kind alone.
        Assert.Contains(battles, battle => !battle.fleeting);
        Assert.All(battles, battle => Assert.Equal(battle.arena_rules.match_type != Data.MatchType.Type.FFA, battle.fleeting));
    }

    [Fact]
    public void AMateShowsABattleThatCanBeWatched()
    {
        using var player = new Player().InHarbour();
        var (world, session) = (player.Server.World, player.Session);
        // Somebody of the guild has to be in the harbour to have a battle to show.
        var guild = world.Guilds.All.First(guild => guild.Members.Any(mate => mate.Activity == CaptainActivity.Harbour));
        world.Guilds.Join(session.Account.Get<ProfileState>().UserId, guild);
        session.Get<SharedBattles>().StartBattle(guild);
        GroupMessage? shown = null;
        // Looks once a second and stops at the first shared battle; after 90 without one, shown is
        // null and the next step fails.
        for (var seconds = 0; seconds < 90 && shown == null; seconds++)
        {
            player.Run(1);
            shown = player.Heard.OfType<GroupMessage>().FirstOrDefault(message => message.battle_share != null);
        }
        var battle = shown!.battle_share;
        Assert.Contains(guild.Members, mate => mate.Id == battle.user_id);
        // The scores must agree with the result both ways: a victory needs the higher score, and a
        // draw or a defeat must not have it.
        Assert.Equal(battle.result == ArenaResult.Result.VICTORY, battle.own_score > battle.enemy_score);
        // The tag from the chat line has to open a replay in which the same captain takes part.
        Assert.Contains(battle.user_id, player.Ask<LoadMap>(new WatchReplay { battle_tag = battle.battle_tag }).arena_info.teams.SelectMany(team => team.players).Select(who => who.user_id));
    }

    [Fact]
    public void TheAnswerOfASurveyIsHeardOnceAndFollowed()
    {
        using var player = new Player();
        // Set before the arrival, so the survey is due from the start and its absence at first is
        // a real finding.
        player.Server.Account.Get<ProfileState>().CasualMatches = 6;
        player.InHarbour();
        // The first arrival has news enough.
        Assert.DoesNotContain(player.Heard, message => message is Survey);
        player.Session.MoveToMap(new HubMap(player.Server));
        player.Get<LoadMap>();
        player.Send(new MapReady());
        var survey = player.Get<Survey>();
        Assert.Equal(["en", "de", "fr", "es", "fi"], survey.questions.Single().options[2].option.Select(text => text.locale));
        player.Send(new SurveyClosed { id = survey.id });
        player.Run(0.5);
        // Closing the window does not end the survey; it comes back as a line in the chat.
        Assert.Contains(player.Heard, message => message is GroupMessage { survey: not null });
        player.Send(new SurveyReply { id = survey.id, answers = { 4 }, time_taken = { 3 } });
        // The second reply is turned away. Its answer 1 must not replace the 4, which the strength
        // above zero then confirms.
        player.Ask<SurveyAlreadyAnswered>(new SurveyReply { id = survey.id, answers = { 1 }, time_taken = { 3 } });
        Assert.True(player.Session.Account.Get<SurveyState>().OpponentStrength > 0);
    }

    /// <summary>Also for one that begins with the same arrival.</summary>
    [Fact]
    public void ASurveyWaitsForTheTutorial()
    {
        using var player = new Player(isTaught: true);
        var profile = player.Server.Account.Get<ProfileState>();
        profile.IsNamed = true;
        player.InHarbour();
        // Raised after the first arrival, so the survey falls due together with the tutorial quest
        // of the second one.
        profile.CasualMatches = 6;
        player.Heard.Clear();
        player.Session.MoveToMap(new HubMap(player.Server));
        player.Get<LoadMap>();
        player.Send(new MapReady());
        player.Run(1);
        Assert.Contains(player.Heard, message => message is NewQuest { quest.category: QuestCategory.Category.TUTORIAL });
        Assert.DoesNotContain(player.Heard, message => message is Survey);
    }

    [Fact]
    public void WhomTheGuildRefusedAsksNoMore()
    {
        using var player = new Player().InHarbour();
        player.Session.Account.Get<ProfileState>().Xp = 5000;
        player.Session.Get<Wallet>().Add(ResourceType.Type.SC_CREW, 9000);
        // The flag makes captains ask for a place instead of simply joining.
        var properties = new Group.Properties { name = "The Long Tide", tag = "TIDE", flags = (int)Group.GroupFlags.GROUP_BYREQUEST };
        player.Ask<GroupMembership>(new GuildCreate { properties = properties });
        var refused = new List<uint>();
        for (var time = 0; time < 4; time++)
        {
            player.Skip(TimeSpan.FromMinutes(10));
            player.Run(1);
            // A copy of the ids, because the refusals below take requests out of the very
            // collection they come from.
            uint[] asking = [.. player.Session.Account.Get<GuildMemberState>().JoinRequests.Keys];
            // Somebody new has to ask in each round, or the comparison with the refused would
            // prove nothing.
            Assert.NotEmpty(asking);
            Assert.Empty(asking.Intersect(refused));
            refused.AddRange(asking);
            foreach (var captain in asking)
                player.Send(new DenyJoinRequest { user = captain });
            player.Run(0.5);
        }
    }

    [Fact]
    public void AGuildDecidesWhoComesAndOnlyOfficersDecideWithIt()
    {
        using var player = new Player().InHarbour();
        player.Session.Account.Get<ProfileState>().Xp = 5000;
        player.Session.Account.Get<ProfileState>().Infamy = 3000;
        var guilds = player.Server.World.Guilds;
        // Finds a guild with exactly these flags and a free place, so a refusal cannot come from
        // its being full.
        Guild Of(Group.GroupFlags flags) => guilds.All.First(guild => guild.Properties.flags == (int)flags && guild.MemberCount < guild.Capacity);
        Assert.Equal(GroupError.Code.VALIDATION_FAILED, player.Ask<GroupError>(new JoinGroup { Group = Of(Group.GroupFlags.GROUP_INVITEONLY).Address }).error);
        var asked = Of(Group.GroupFlags.GROUP_BYREQUEST);
        Assert.True(player.Ask<GroupMessage>(new JoinGroup { Group = asked.Address }).join.is_request);
        Assert.Equal(GroupError.Code.DUPLICATE_JOIN_REQUEST, player.Ask<GroupError>(new JoinGroup { Group = asked.Address }).error);
        // Group 5 was not asked, so nothing is withdrawn; the request serves to get the list back,
        // which must still hold the first one.
        Assert.Contains(player.Ask<StandingGroupRequests>(new RefuseInviteOrRetractJoinRequest { Group = 5 }).sent_join_requests, request => request.Group == asked.Address);
        player.Run(60);
        // The guild may take the player or decline, and both are fine, but after a minute it must
        // have decided.
        Assert.True(guilds.PlayersGuild?.Id == asked.Id || player.Heard.OfType<GroupMessage>().Any(message => message.deny?.denied_group == asked.Address));

        // Hopping from one to the next ends soon.
        for (var joins = guilds.PlayersGuild == null ? 0 : 1; joins < 3; joins++)
        {
            if (guilds.PlayersGuild != null)
                player.Ask<LeftGroup>(new LeaveGroup { group_type = Group.Type.Guild });
            player.Ask<GroupMembership>(new JoinGroup { Group = Of(Group.GroupFlags.GROUP_NONE).Address });
        }
        var guild = guilds.PlayersGuild!;
        var mate = guild.Members[0].Id;
        // The player is an ordinary member here, so each of these officers' acts must be refused,
        // and the next check makes sure that nothing was changed all the same.
        foreach (var request in new object[]
        {
            new KickFromGroup { group_type = Group.Type.Guild, user = mate },
            new SetGroupMemberFlags { group_type = Group.Type.Guild, user = mate, flags = 0 },
            new SetGuildProperties { properties = new Group.Properties { description = "Mine now" } },
            new DenyJoinRequest { user = mate },
        })
            Assert.Equal(GroupError.Code.VALIDATION_FAILED, player.Ask<GroupError>(request).error);
        Assert.True(guild.Members.Any(member => member.Id == mate) && guilds.PlayersGuild!.Properties.description != "Mine now");
        player.Ask<LeftGroup>(new LeaveGroup { group_type = Group.Type.Guild });
        // The fourth joining in a short time is held back, even for a guild the player has just
        // left.
        player.Ask<GuildJoinThrottled>(new JoinGroup { Group = guild.Address });
        Assert.Null(guilds.PlayersGuild);
    }
}
