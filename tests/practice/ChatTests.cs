/*
 * Talks in the harbour's rooms, in private conversations and in a guild, and reads what the server
 * sends back along with the logs it keeps. Much depends on when something happens: captains write
 * when they are around, conversations fade after days, and fellow fighters stay online for a while
 * after a battle, so the tests run the server for short waits and skip the clock for long ones.
 * Damaged entries are put straight into the saved state, after which the features enter the
 * harbour again and must deliver the rest. Bans, letters in the inbox and the rights of staff are
 * checked in the same way.
 */
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Channels = Zorth.Proto.Channel.Semantic;

namespace Zorth.Practice.Tests;

/// <summary>The harbour's rooms: what was said, what the captains answer, and pages of history.</summary>
public sealed class ChatTests
{
    [Fact]
    public void TheHarbourTalksAnswersAndRemembers()
    {
        using var player = new Player();
        player.InHarbour();
        var rooms = player.Heard.OfType<ChatChannels>().Single();
        var room = rooms.selected_channel;
        var before = player.Heard.OfType<GroupMessage>().Where(message => message.Group == room).ToList();
        Assert.InRange(before.Count, 8, 32);
        Assert.All(before, message => Assert.True(message.historical && message.chat.text.Length > 0));
        // Pairs each line with its successor: numbers must rise by exactly one, and times may be
        // equal but not go back.
        Assert.True(before.Zip(before.Skip(1)).All(pair => pair.First.sequence + 1 == pair.Second.sequence && pair.First.timestamp_utc <= pair.Second.timestamp_utc));

        player.Heard.Clear();
        player.Send(new Chat { Group = room, message = "Ahoy <b>all</b>" }, Channels.Chat);
        var own = player.Get<GroupMessage>();
        // The player speaks as client 1001. The text comes back with its tags untouched, and as a
        // fresh line, not as history.
        Assert.Equal((new GroupAddress(Data.Group.Type.Client, 1001).Repr, "Ahoy <b>all</b>", false), (own.sender, own.chat.text, own.historical));
        // The next message after the player's own must come from somebody else; the longer wait
        // leaves the captain time to answer.
        var answer = player.Get<GroupMessage>(15);
        Assert.True(answer.sequence > own.sequence && answer.sender != own.sender);

        // A page, then its end; the end also comes for what isn't the player's.
        player.Heard.Clear();
        player.Send(new DownloadMessages { address = room, begin = own.sequence - 3, end = own.sequence });
        player.Get<MessageDownloadComplete>();
        // Client 2000 is not a conversation of this player, yet the request is closed with the
        // same group id, so a client asking for it is not left waiting.
        player.Send(new DownloadMessages { address = new GroupAddress(Data.Group.Type.Client, 2000).Repr });
        Assert.Equal(new GroupAddress(Data.Group.Type.Client, 2000).Repr, player.Get<MessageDownloadComplete>().group_id);
        var log = player.Session.Get<Chats>().LogOf(room);
        // Neither the line of 401 characters nor the one for a global room may be kept. Both are
        // sent before the pause, and then the logs are searched, because no answer is waited for.
        player.Send(new Chat { Group = room, message = new string('x', 401) }, Channels.Chat);
        player.Send(new Chat { Group = new GroupAddress(Data.Group.Type.Global, 3).Repr, message = "News!" }, Channels.Chat);
        player.Run(1);
        // Logs hold serialized messages, so each has to be parsed before its text can be read. The
        // first letter is enough to recognise the long line.
        Assert.DoesNotContain(log.Messages, message => Serializer.Parse<GroupMessage>(message).chat.text[0] == 'x');
        Assert.DoesNotContain(player.Session.Get<Chats>().LogOf(new GroupAddress(Data.Group.Type.Global, 3).Repr).Messages, message => Serializer.Parse<GroupMessage>(message).chat?.text == "News!");
    }

    /// <summary>Praise is read and forgotten; whoever gets an answer stays, and so does who wasn't heard yet.</summary>
    [Fact]
    public void StrangersWhoWriteOnceDoNotStayAmongThePeople()
    {
        using var player = new Player().InHarbour();
        // The three get different fates: the first is answered, the second is read without an
        // answer, the third is not even read.
        var writers = player.Server.World.OnlineCaptains.Take(3).Select(captain => captain.Id).ToArray();
        foreach (var id in writers)
            player.Session.Account.Get<PendingChatState>().Waiting.Add(new PendingChatLine { From = id, At = player.Server.Clock.GetUtcNow(), Text = "Well fought!" });
        player.Run(2);
        // Keyed by the captain's id, so that each writer's group can be addressed below.
        var talks = player.Heard.OfType<NewConversation>().ToDictionary(told => told.conversation.member_info!.id, told => told.conversation);
        Assert.Equal(writers.Order(), talks.Keys.Order());
        player.Send(new Chat { Group = talks[writers[0]].group_id, message = "Thanks!" }, Channels.Chat);
        player.Send(new SaveConversation { conversation = new Conversation { group_id = talks[writers[1]].group_id, sequence_seen = 1 } });
        // Straight after the reading nobody is dropped, not even the one who was merely read.
        Assert.Equal(writers.Order(), FightAndReturn(player));
        // A damaged line in one talk costs the others nothing.
        player.Session.Get<Chats>().LogOf(talks[writers[0]].group_id).Messages[0] = [255];
        player.NextDay();
        player.NextDay();
        // Two days later the second writer is gone. The first stays although a line of that talk
        // is damaged.
        Assert.Equal(new[] { writers[0], writers[2] }.Order(), FightAndReturn(player));
    }

    /// <summary>Returns with whom the player has conversations after a battle.</summary>
    private static uint[] FightAndReturn(Player player)
    {
        // Goes to a battle and then to a new harbour, reporting each map as ready. The list of
        // conversations read at the end belongs to the arrival, and half a second per map is
        // enough, as the battle need not be fought.
        foreach (var map in (MapInstance[])[new BattleMap(player.Session, StaticData.Maps.First(map => map.Type == MapType.Type.ARENA), BattleRules.Deathmatch), new HubMap(player.Server)])
        {
            player.Session.MoveToMap(map);
            player.Get<LoadMap>();
            player.Send(new MapReady());
            player.Run(0.5);
        }
        // Sorted by id, so callers have to sort what they expect in the same way.
        return [.. player.Get<Proto.Conversations>().conversations.Select(talk => talk.member_info!.id).Order()];
    }

    /// <summary>They were there while the player was away, and haven't been for more than a day.</summary>
    [Fact]
    public void CaptainsOfOtherHoursWriteAndAnswerToo()
    {
        using var player = new Player().InHarbour();
        var (world, now) = (player.Server.World, player.Server.World.Now);
        var back = now.AddDays(3);
        // Wanted are captains who are offline now and away at the return, who fought in between
        // but not in the last 25 hours. Of the 72 hours skipped, their battles therefore lie in
        // the first 47.
        var others = world.Captains.Where(captain => !captain.IsOnline && captain.ActivityAt(back) == CaptainActivity.Away
            && captain.BattlesBetween(now, back).Any() && !captain.BattlesBetween(back.AddHours(-25), back).Any()).Take(2).ToArray();
        player.Session.Account.Get<PendingChatState>().Waiting.Add(new PendingChatLine { From = others[0].Id, At = now, Text = "Well fought!" });
        player.Send(new AddFriend { user_id = others[1].Id });
        player.Run(40);
        // While both are offline, neither the letter nor the friend request may bring a
        // conversation.
        Assert.DoesNotContain(player.Heard, message => message is NewConversation);
        player.Skip(back - now);
        player.Run(1);
        var line = player.Heard.OfType<GroupMessage>().Single(message => message.chat?.text == "Well fought!");
        // Either decision will do. If the entry is gone the value is null, which also differs from
        // SENT.
        Assert.NotEqual(FriendStatus.Status.SENT, player.Session.Account.Get<FriendState>().People.GetValueOrDefault(others[1].Id)?.Friendship);
        // Once it was read, the letter stays for a day from now.
        player.Send(new SaveConversation { conversation = new Conversation { group_id = line.Group, sequence_seen = 1 } });
        // The letter is three days old by its own date, so it would be missing here if its age
        // counted from the writing and not from the reading.
        Assert.Equal([others[0].Id], FightAndReturn(player));
    }

    [Fact]
    public void WhoFoughtWithThePlayerStaysForAWhileAndWritesOfWhatHappened()
    {
        using var player = new Player().InHarbour();
        var (world, session) = (player.Server.World, player.Session);
        var battle = new BattleMap(session, StaticData.Maps.First(map => map.Type == MapType.Type.ARENA), BattleRules.Ranked);
        var (match, me) = (battle.Match, battle.Player);
        var others = match.Fighters.Where(fighter => fighter != me).Select(fighter => world.Find(fighter.Id)!).ToList();
        // Building the battle is enough to make its captains busy; the player has not been moved
        // to the map yet.
        Assert.All(others, captain => Assert.Equal(CaptainActivity.Battle, captain.Activity));
        session.MoveToMap(battle);
        player.Get<LoadMap>();
        player.Send(new MapReady());
        player.Run(0.5);
        // Steps the match directly through the time before the fight, without running the server's
        // clock.
        while (!match.IsFighting)
            match.Step();
        var (sunk, rival, mate) = (match.Enemies(me).First(), match.Enemies(me).Last(), match.Fighters.First(fighter => fighter != me && fighter.Team == me.Team));
        // A function and not a list, because the occasion depends on the state of the match and is
        // asked for twice, during the battle and after its end.
        PhraseOccasion[] Letters() => [PraiseLetters.ChooseOccasion(match, me, sunk), PraiseLetters.ChooseOccasion(match, me, rival), PraiseLetters.ChooseOccasion(match, me, mate)];
        match.Damage(sunk, me, null, 99999);
        // The mate's occasion is left out here, as the outcome it depends on is still open.
        Assert.Equal([PhraseOccasion.Sunk, PhraseOccasion.WorthyRival], Letters()[..2]);
        // The enemies are copied first, so the loop does not depend on what the damage changes in
        // the match. The mate gets the credit this time, which is why the rival ends as Beaten
        // while the first enemy stays Sunk.
        foreach (var enemy in match.Enemies(me).ToArray())
            match.Damage(enemy, mate, null, 99999);
        match.EndNow();
        Assert.Equal([PhraseOccasion.Sunk, PhraseOccasion.Beaten, PhraseOccasion.WellDone], Letters());
        session.MoveToMap(new HubMap(player.Server));
        player.Get<LoadMap>();
        player.Send(new MapReady());
        // After 19 minutes the whole company must still be online in the harbour; at 19 + 2 = 21
        // minutes it is enough that one of them has left.
        player.Skip(TimeSpan.FromMinutes(19));
        Assert.All(others, captain => Assert.True(captain.Activity == CaptainActivity.Harbour && world.OnlineCaptains.Contains(captain)));
        player.Skip(TimeSpan.FromMinutes(2));
        Assert.Contains(others, captain => !captain.IsOnline);
    }

    /// <summary>
    /// Both cases send the same line, "/% red" with a wish for a sign. For staff the command is
    /// taken off, rich text allowed and the sign set; for others the line stays literal and
    /// unsigned.
    /// </summary>
    [Theory]
    [InlineData(true, "red", SenderPrefix.Prefix.MOD)]
    [InlineData(false, "/% red", null)]
    public void OnlyStaffSignsLinesAndColoursThem(bool isStaff, string text, SenderPrefix.Prefix? sign)
    {
        using var player = new Player(forDevelopers: isStaff).InHarbour();
        var room = player.Heard.OfType<ChatChannels>().Single().selected_channel;
        player.Heard.Clear();
        player.Send(new Chat { Group = room, message = "/% red", sender_prefix = true }, Channels.Chat);
        var said = player.Get<GroupMessage>();
        // An unset enum field would still read as some value, so the Specified flag decides
        // whether there is a sign, and null stands for none.
        Assert.Equal((text, isStaff, sign), (said.chat.text, said.allow_rich_text, said.chat.sender_prefixSpecified ? said.chat.sender_prefix : null));
    }

    /// <summary>While the machine slept, the others went on talking.</summary>
    [Fact]
    public void WhatWasSaidDuringASleepIsHeardAfterIt()
    {
        using var player = new Player().InHarbour();
        var guild = player.Server.World.Guilds.Find(100)!;
        player.Server.World.Guilds.Join(player.Session.Account.Get<ProfileState>().UserId, guild);
        // Lets the joining settle before the last number is noted; otherwise its lines would be
        // counted among those of the sleep.
        player.Run(1);
        var log = player.Session.Get<Chats>().LogOf(guild.Address);
        var before = log.Last;
        player.Skip(TimeSpan.FromHours(5));
        player.Run(1);
        Assert.InRange(log.Last - before, 5u, 500u);
        // What is heard must be exactly the lines added to the log, in order, without gaps or
        // repeats: if the log stood at 20 and now ends at 27, these are 21 to 27.
        Assert.Equal(Enumerable.Range((int)before + 1, (int)(log.Last - before)), player.Heard.OfType<GroupMessage>().Where(line => line.Group == guild.Address).Select(line => (int)line.sequence));
    }

    /// <summary>In an account from before the check value one letter may be wrong, and nobody knows.</summary>
    [Fact]
    public void ThePostBringsResourcesAndThingsOnce()
    {
        using var player = new Player().InHarbour();
        player.Session.Account.Get<ProfileState>().Xp = 10;
        player.Heard.Clear();
        // Entering again makes the inbox send its letters anew, after the earlier messages were
        // cleared away.
        player.Session.Get<Inbox>().EnterHub();
        var presents = player.Get<InboxDonations>().donations;
        // A thing travels as a bundle whose id is its item type plus 10,000,000. Taking that off
        // gives the type to look for in the cargo.
        var (sugar, thing) = (presents.Single(present => present.resource != null).resource!, presents.Single(present => present.bundle_idSpecified).bundle_id - 10_000_000);
        var (wallet, cargo) = (player.Session.Get<Wallet>(), player.Session.Get<PlayerInventory>().State);
        (int, int) Has() => (wallet[sugar.type], cargo.Items.Count(own => own.Type == thing));
        var (before, things) = Has();
        for (var time = 0; time < 2; time++)
        {
            // One message id fetches both presents, the resource and the thing.
            player.Send(new ClaimInboxDonationsForMessage { message_id = presents[0].message_id });
            player.Run(0.5);
            // The expected numbers are the same in both rounds, so the second claim of the same
            // letter must add nothing.
            Assert.Equal((before + (int)sugar.amount, things + 1), Has());
        }
    }

    [Fact]
    public void ADamagedLineCostsNoOther()
    {
        using var player = new Player().InHarbour();
        var account = player.Server.Account;
        var room = player.Heard.OfType<ChatChannels>().Single().selected_channel;
        // One battle is damaged and the other has a readable entry but no details; the history
        // must still list the second.
        account.Get<BattleLogState>().Battles.AddRange(
            [new BattleLogState.Battle { Entry = [255], Info = [255] }, new BattleLogState.Battle { Entry = Serializer.ToBytes(new BattleHistory.Entry { battle_id = 5 }) }]);
        account.Get<BattleLogState>().News.Add([255]);
        // Empty logs are passed over, since they have no last line to damage.
        foreach (var log in account.Get<ChatState>().Channels.Values.Where(log => log.Messages.Count > 0))
            log.Messages[^1] = [255];
        // Counted before the messages are cleared, as the measure for what the second entry has to
        // send again.
        var lines = player.Heard.OfType<GroupMessage>().Count(message => message.Group == room);
        player.Heard.Clear();
        // Makes the three features read their saved state once more, now with the damaged entries
        // in it.
        foreach (var feature in (Feature[])[player.Session.Get<BattleLog>(), player.Session.Get<Inbox>(), player.Session.Get<Chats>()])
            feature.EnterHub();
        player.Run(0.5);
        // Just the damaged line is missing from the room; the others arrive again.
        Assert.Equal(lines - 1, player.Heard.OfType<GroupMessage>().Count(message => message.Group == room));
        Assert.Equal(5u, player.Ask<BattleHistory>(new GetBattleHistory()).entries.Single().battle_id);
        player.Ask<GroupMessage>(new Chat { Group = room, message = "Ahoy" });
    }

    [Fact]
    public void WhoIsBannedFromTheGameStaysAwayUntilTheBanEnds()
    {
        using var player = new Player(forDevelopers: true).InHarbour();
        var world = player.Server.World;
        var loud = world.OnlineCaptains[0];
        var end = (ulong)(world.Now + TimeSpan.FromHours(1)).ToUnixTimeSeconds();
        player.Send(new AddGameBan { ban = new GameBan { user_id = loud.Id, end_timestamp = end } });
        // This ban ends 1800 seconds, half an hour, earlier than the first. It must neither
        // shorten that one nor stand beside it.
        player.Send(new AddGameBan { ban = new GameBan { user_id = loud.Id, end_timestamp = end - 1800 } });
        Assert.Equal(end, player.Ask<GameBans>(new GetGameBans { user_id = loud.Id }).bans.Single().end_timestamp);
        Assert.False(loud.IsOnline || world.OnlineCaptains.Contains(loud));
        // A banned captain must not turn up as an opponent either, although the search is made for
        // that captain's own level.
        Assert.DoesNotContain(OpponentFinder.Find(world, loud.Level, 5, null, new Random(1)), entry => entry.Captain == loud);
        // The question is asked for a given moment, so the end can be checked without moving the
        // clock: two hours ahead is one hour past the ban.
        Assert.False(world.IsBanned(loud.Id, world.Now.AddHours(2)));
        // Lifting the ban brings the captain back at once, well before its hour is over.
        player.Send(new RemoveGameBan { ban = new GameBan { user_id = loud.Id } });
        player.Run(0.5);
        Assert.Contains(loud, world.OnlineCaptains);
    }
}
