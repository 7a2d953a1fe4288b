using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;
using Group = Zorth.Data.Group;

namespace Zorth.Practice;

/// <summary>Manages the player's inbox: letters, the gifts in them, and the news of each season.</summary>
[HubOrder(HubStep.Inbox)]
public sealed class Inbox : Feature
{
    /// <summary>A bundle number above this stands for a single item: the item's number plus this.</summary>
    private const uint FirstItemBundle = 10_000_000;

    /// <summary>The text id of the harbour master's name, who signs the game's own letters.</summary>
    public const string HarbourMasterTextId = "MT_HARBOUR_MASTER";

    private static readonly ulong s_news = new GroupAddress(Group.Type.Global, 3).Repr;

    private InboxState State => Account.Get<InboxState>();

    private ulong Address => new GroupAddress(Group.Type.Client, Account.Get<ProfileState>().UserId).Repr;

    protected internal override void Start() => On<ClaimInboxDonationsForMessage>(message =>
    {
        var gifts = State.Waiting.FindAll(gift => gift.Letter == message.message_id);
        foreach (var gift in gifts.Where(gift => gift.Item == 0))
            Get<Wallet>().Add(gift.Type, (int)gift.Amount);
        Get<PlayerInventory>().Give(gifts.Where(gift => gift.Item != 0).Select(gift => gift.Item));
        State.Waiting.RemoveAll(gift => gift.Letter == message.message_id);
        RemoveLetters(letter => letter.donation?.donation_id == message.message_id);
        // The client has added the gifts to its balances already: it gets the real ones.
        Get<Wallet>().SendBalances();
    });

    /// <summary>Sends the inbox again when a new season has begun, since that brings news.</summary>
    protected internal override void Refresh()
    {
        if (GameDates.SeasonAt(UtcNow) is { } season && season.Number != State.Season)
            EnterHub();
    }

    protected internal override void EnterHub()
    {
        SendNews();
        var gifts = new InboxDonations();
        foreach (var gift in State.Waiting)
        {
            var donation = new InboxDonation { id = gift.Id, message_id = gift.Letter };
            if (gift.Item != 0)
                donation.bundle_id = FirstItemBundle + gift.Item;
            else
                donation.resource = new Resource { type = gift.Type, amount = gift.Amount };
            gifts.donations.Add(donation);
        }
        Send(gifts);
        Get<Chats>().SendLatest(Address);
        Get<Chats>().SendLatest(s_news);
    }

    /// <summary>Writes the welcome letter and the season's news, once each.</summary>
    private void SendNews()
    {
        if (!State.IsWelcomed && Account.Get<ProfileState>().Xp > 0)
        {
            State.IsWelcomed = true;
            SendGifts("MI_POST_WELCOME", new InboxGift { Type = ResourceType.Type.SC_CREW, Amount = 50 }, new InboxGift { Item = BaseItemRow.GetRow<ItemRow>("PLATES_R1_E1")!.ID });
        }
        if (GameDates.SeasonAt(UtcNow) is { } season && season.Number != State.Season)
        {
            State.Season = season.Number;
            // Only the news of the present season are kept.
            Get<Chats>().LogOf(s_news).Messages.Clear();
            var news = new GroupMessage.ChatParams { text = "", sender_prefix = SenderPrefix.Prefix.DEV };
            news.translations.AddRange(TranslationsOf("MI_POST_SEASON"));
            Get<Chats>().AddToLog(s_news, 0, "MT_HARBOUR_RADIO", message => message.chat = news, season.Start);
        }
    }

    /// <summary>Puts a letter with gifts into the inbox; its words are one of the game's texts.</summary>
    private void SendGifts(string textId, params InboxGift[] gifts)
    {
        var letter = ++State.LastId;
        foreach (var gift in gifts)
        {
            (gift.Id, gift.Letter) = (++State.LastId, letter);
            State.Waiting.Add(gift);
        }
        AddLetter(HarbourMasterTextId, message => message.donation = new GroupMessage.DonationParams { text = textId, donation_id = letter });
    }

    /// <summary>Puts a letter into the player's inbox and returns it, without sending it: the client gets it with the next visit to the harbour.</summary>
    /// <param name="senderTextId">The text id of the sender's name, such as <see cref="HarbourMasterTextId"/>.</param>
    public GroupMessage AddLetter(string senderTextId, Action<GroupMessage> fill) => Get<Chats>().AddToLog(Address, 0, senderTextId, fill);

    /// <summary>Removes the letters from the inbox for which the condition holds.</summary>
    public void RemoveLetters(Predicate<GroupMessage> condition) =>
        Get<Chats>().LogOf(Address).Messages.RemoveAll(stored => AccountPartReader.ReadMessage<GroupMessage>(stored) is not { } letter || condition(letter));

    /// <summary>Returns a text of the game in all languages, since the client picks its own.</summary>
    public IEnumerable<Proto.ChatTranslation> TranslationsOf(string id)
    {
        var texts = CSV.Parse(Server.GetTableText("localization")!);
        var row = texts.Find(row => row[0] == id) ?? throw new InvalidDataException($"There is no text \"{id}\"");
        for (var i = 2; i < row.Length; i++)
            yield return new Proto.ChatTranslation { locale = texts[0][i] ?? "", text = row[i] ?? "" };
    }
}
