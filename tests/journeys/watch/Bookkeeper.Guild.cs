/*
 * Compares the guild's quest boards and the count of unread letters, as the client shows them,
 * with the practice server's state. It also lists the guild's rewards and the presents in letters
 * that wait to be fetched, which CheckDebts later holds against what came. CheckBoards keeps two
 * older looks at the progress, since the client hears of the mates' deeds late. CheckPost counts
 * from the marks that SeeLetters sets while the news page is open, so that one has to run whenever
 * the page may be read.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Social.Chats;
using Zorth.Client.Social.Guilds;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Quests;
using Zorth.Rules.Tables;
using Group = Zorth.Data.Group;

namespace Zorth.Journeys;

// The guild's boards and its rivalry's prizes, and the player's post.
public sealed partial class Bookkeeper
{
    /// <summary>Seconds in which the server tells what the mates have done since.</summary>
    private const double News = 20;

    private static readonly GroupAddress s_news = new(Group.Type.Global, 3);

    /// <summary>What was done for the quests at two earlier looks: as much must be seen by now.</summary>
    private Dictionary<uint, float> m_done = [], m_doneBefore = [];

    /// <summary>
    /// When the two looks move on by one.
    /// </summary>
    private double m_nextLook;
    /// <summary>
    /// The last sequence read in each log of Post, in the same order and number.
    /// </summary>
    private readonly uint[] m_read = new uint[2];
    /// <summary>
    /// Server time in Unix seconds when the news page was last seen open; requests are measured by
    /// it, as they have no place in the logs.
    /// </summary>
    private long m_readAt;
    private ChatWindow? m_page;

    private void CheckBoards()
    {
        // Without a guild the old looks are dropped, or their progress would be asked of the next
        // guild's quests.
        if (QuestsController.GuildQuestState is not { } shown || Journey.Server.World.Guilds.PlayersGuild == null)
        {
            (m_done, m_doneBefore) = ([], []);
            return;
        }
        var office = Journey.Server.Realtime.Sessions.First().Get<GuildQuests>();
        var done = new Dictionary<uint, float>();
        string? fault = null;
        foreach (var board in shown.boards)
        {
            // Levels count from 1 and the list from 0, so level 1 is found at index 0. A week or
            // board that the server doesn't have is passed over without a fault.
            if (office.GuildWeekOf((int)board.epoch)?.OpenedBoards.ElementAtOrDefault((int)board.level - 1) is not { } tasks)
                continue;
            var paid = office.GetOrCreatePlayerWeek((int)board.epoch)!.Paid;
            foreach (var quest in board.quests)
            {
                if (tasks.FirstOrDefault(task => task.Quest.ID == quest.quest_type_id) is not { } task)
                {
                    fault = $"{NameOf(quest)} isn't there any more";
                    continue;
                }
                done[quest.quest_id] = task.Progress;
                // Reads as (state is CLAIMED) != (was paid), so either one without the other is a
                // fault. Progress may lag but not run ahead: with 7.5 in truth and 5.5 at the
                // earlier look, 5 to 7.5 is right, and 4 or 8 is a fault.
                if (quest.state == Quest.State.CLAIMED != paid.Contains(task.Quest.ID))
                    fault = $"{NameOf(quest)} is {quest.state}, and was{(paid.Contains(task.Quest.ID) ? "" : "n't")} paid";
                else if (quest.progress[0] > task.Progress || quest.progress[0] < Math.Floor(m_doneBefore.GetValueOrDefault(quest.quest_id)))
                    fault = $"{NameOf(quest)} stands at {quest.progress[0]}, in truth at {task.Progress}";
            }
        }
        Deny("The guild's boards", fault, 2);
        if (Now < m_nextLook)
            return;
        // The look that is compared with is thus at least 20 seconds old when it is used. Until
        // there are two looks, a quest without an entry counts as 0 and any lag is allowed.
        m_nextLook = Now + News;
        (m_doneBefore, m_done) = (m_done, done);
    }

    private static string NameOf(Quest quest) => QuestRules.RowOf(quest.quest_type_id).Name;

    private static IEnumerable<Due> FindEarnedInGuild()
    {
        foreach (var board in QuestsController.GuildQuestState?.boards ?? [])
        {
            // The payment may be greater than the reward that is shown, so IsPaid has to accept
            // more for these.
            foreach (var quest in board.quests.Where(QuestsController.IsClaimable))
                yield return Make($"Guild quest {quest.quest_id}, {NameOf(quest)}", quest.reward) with { HasBonus = true };
            // The board itself is earned once each quest on it is claimed or can be.
            if (board.quests.TrueForAll(quest => quest.state == Quest.State.CLAIMED || QuestsController.IsClaimable(quest)))
                yield return Make($"Board {board.level} of week {board.epoch}", board.reward);
        }
        // Last week's rivalry may still owe its prize beside the running one; a missing one is
        // null and falls through the test below.
        foreach (var rivalry in (GuildRivalryLeaderboard?[])[RivalryController.Instance?.OldGuildRivalryLeaderboard, RivalryController.Instance?.RivalryLeaderboard])
        {
            if (rivalry is not { unclaimed_reward: { } prize, reward_cooldown: false })
                continue;
            yield return new Due($"The prize of rivalry {rivalry.rivalry_id}", [new Price(prize.type, (int)prize.amount)], []);
        }
    }

    /// <summary>
    /// One due for each letter, however many presents lie in it. The money is what the client
    /// shows, the things come from the server's inbox, where an Item of 0 means that there is none.
    /// </summary>
    private IEnumerable<Due> FindPresents() => Held.Get<InboxState>().Waiting.Select(present => present.Letter).Distinct()
        .Select(letter => (Letter: letter, Presents: DonationController.Instance?.GetDonationsByMessageID(letter) ?? []))
        .Where(found => found.Presents.Count > 0)
        .Select(found => new Due($"The presents in letter {found.Letter}",
            [.. found.Presents.Select(present => present.resource).OfType<Resource>().Select(resource => new Price(resource.type, (int)resource.amount))],
            [.. Held.Get<InboxState>().Waiting.Where(present => present.Letter == found.Letter && present.Item != 0).Select(present => present.Item)]));

    private ChatLog[] Post
    {
        get
        {
            // First the player's own log, then the news that all share; m_read relies on this
            // order.
            var chats = Journey.Server.Realtime.Sessions.First().Get<Chats>();
            return [chats.LogOf(new GroupAddress(Group.Type.Client, Held.Get<Practice.ProfileState>().UserId).Repr), chats.LogOf(s_news.Repr)];
        }
    }

    /// <summary>Who opens the page has read all that lies there, however soon it closes again.</summary>
    private void SeeLetters()
    {
        if (ChatUI.Instance?.SelectedTab?.Get<ChatWindow>() is not { } page || !page.Match(s_news.Repr))
            return;
        m_readAt = Journey.Server.Clock.GetUtcNow().ToUnixTimeSeconds();
        for (var i = 0; i < m_read.Length; i++)
            m_read[i] = Post[i].Last;
    }

    private void CheckPost()
    {
        // The page is kept between calls and searched again once it is gone.
        if (!m_page.IsAlive())
            m_page = Scenes.FindAll<ChatWindow>(true).Find(page => page.Match(s_news.Repr));
        if (ChatController.Instance is not { } chat || m_page == null)
            return;
        // Requests lie between the letters as long as they stand, and are news until they were seen, also after a restart.
        var unread = m_page.CountMessages(letter => letter.sequence >= ChatWindow.FirstLocalSequence && letter.historical && letter.timestamp_utc > m_readAt)
            + Post.Index().Sum(log => log.Item.Messages.Count(letter => Serializer.Parse<GroupMessage>(letter).sequence > m_read[log.Index]));
        // Requests that came after the last look are added to the letters above the marks: with
        // marks 4 and 9, and logs that end at 6 and 10, three letters are unread.
        Compare("Letters that nobody has read", chat.UnreadInboxCount, unread, 3);
    }
}
