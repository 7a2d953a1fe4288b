using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Group = Zorth.Data.Group;

namespace Zorth.Practice;

/// <summary>The player's post: a welcome with a present, and the harbour's news.</summary>
[HubOrder(HubStep.Chat)]
public sealed class Inbox : Feature
{
    /// <summary>From here on the number of a bundle means a single thing.</summary>
    private const uint FirstItem = 10_000_000;

    /// <summary>The harbour's own names are texts of the game.</summary>
    public const string Master = "MT_HARBOUR_MASTER";

    private static readonly ulong s_news = new GroupAddress(Group.Type.Global, 3).Repr;

    private InboxState State => Account.Get<InboxState>();

    private ulong Own => new GroupAddress(Group.Type.Client, Account.Get<ProfileState>().UserId).Repr;

    protected internal override void Start() => On<ClaimInboxDonationsForMessage>(message =>
    {
        var taken = State.Waiting.FindAll(present => present.Letter == message.message_id);
        foreach (var present in taken.Where(present => present.Item == 0))
            Get<Wallet>().Add(present.Type, (int)present.Amount);
        Get<PlayerInventory>().Give(taken.Where(present => present.Item != 0).Select(present => present.Item));
        State.Waiting.RemoveAll(present => present.Letter == message.message_id);
        TakeAway(letter => letter.donation?.donation_id == message.message_id);
        // The client has counted it already.
        Get<Wallet>().SendBalances();
    });

    protected internal override void Refresh()
    {
        if (GameDates.SeasonAt(UtcNow) is { } season && season.Number != State.Season)
            EnterHub();
    }

    protected internal override void EnterHub()
    {
        Write();
        var presents = new InboxDonations();
        foreach (var present in State.Waiting)
        {
            var donation = new InboxDonation { id = present.Id, message_id = present.Letter };
            if (present.Item != 0)
                donation.bundle_id = FirstItem + present.Item;
            else
                donation.resource = new Resource { type = present.Type, amount = present.Amount };
            presents.donations.Add(donation);
        }
        Send(presents);
        Get<Chats>().SendLast(Own);
        Get<Chats>().SendLast(s_news);
    }

    private void Write()
    {
        if (!State.IsWelcomed && Account.Get<ProfileState>().Xp > 0)
        {
            State.IsWelcomed = true;
            Give("MI_POST_WELCOME", new InboxGift { Type = ResourceType.Type.SC_CREW, Amount = 50 }, new InboxGift { Item = BaseItemRow.GetRow<ItemRow>("PLATES_R1_E1")!.ID });
        }
        if (GameDates.SeasonAt(UtcNow) is { } season && season.Number != State.Season)
        {
            State.Season = season.Number;
            // Those of the last one are old.
            Get<Chats>().LogOf(s_news).Messages.Clear();
            var news = new GroupMessage.ChatParams { text = "", sender_prefix = SenderPrefix.Prefix.DEV };
            news.translations.AddRange(Texts("MI_POST_SEASON"));
            Get<Chats>().Keep(s_news, 0, "MT_HARBOUR_RADIO", message => message.chat = news, season.Start);
        }
    }

    /// <summary>Sends presents with a few words, which are a text of the game.</summary>
    private void Give(string text, params InboxGift[] presents)
    {
        var letter = ++State.Last;
        foreach (var present in presents)
        {
            (present.Id, present.Letter) = (++State.Last, letter);
            State.Waiting.Add(present);
        }
        Write(Master, message => message.donation = new GroupMessage.DonationParams { text = text, donation_id = letter });
    }

    /// <summary>Puts a letter into the player's post, where it is found with the next visit; who sends it brings it at once.</summary>
    public GroupMessage Write(string from, Action<GroupMessage> fill) => Get<Chats>().Keep(Own, 0, from, fill);

    public void TakeAway(Predicate<GroupMessage> which) => Get<Chats>().LogOf(Own).Messages.RemoveAll(stored => AccountPartReader.ReadMessage<GroupMessage>(stored) is not { } letter || which(letter));

    /// <summary>A text of the game in all languages: the columns behind id and group.</summary>
    public IEnumerable<Proto.ChatTranslation> Texts(string id)
    {
        var texts = CSV.Parse(Server.GetTableText("localization")!);
        var row = texts.Find(row => row[0] == id) ?? throw new InvalidDataException($"There is no text \"{id}\"");
        for (var i = 2; i < row.Length; i++)
            yield return new Proto.ChatTranslation { locale = texts[0][i] ?? "", text = row[i] ?? "" };
    }
}
