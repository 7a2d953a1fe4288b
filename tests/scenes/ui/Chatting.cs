/*
 * Drives the chat line and the chat sheet with messages told as if the server had sent them. Say
 * builds one message and numbers it through m_sequence, and Play fills a room with old talk, opens
 * the sheet from the line, writes, answers and scrolls, and closes it from its rail. The steps
 * build on each other: the answer, for example, goes to whoever spoke last, and the scroll check
 * needs the forty lines from the start. Connect and the player's own id come before any message.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Chats;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;

namespace Zorth.Scenes;

/// <summary>The chat's sheet: rooms of the harbour, long talks, what names the player, and the line that leads there.</summary>
public sealed class Chatting : GameScene
{
    private const uint Me = 1001;
    /// <summary>
    /// The room's address as a number, used as the group of the messages and as the id of the first
    /// channel.
    /// </summary>
    private static readonly ulong s_room = new GroupAddress(Data.Group.Type.Global, 10).Repr;
    /// <summary>
    /// Counts up with each message, and gives it both its order and its time.
    /// </summary>
    private uint m_sequence;

    /// <summary>What players write is shown as it is, and scrolls along while it is written.</summary>
    internal override string[] MeantSo => ["/Lines/Viewport/", "/Write/Text/", "/Line/Text"];

    /// <summary>
    /// How far the list is scrolled away from its newest line: near 0 there, and growing towards
    /// the old ones.
    /// </summary>
    private float FarUp => -Find<ZorthScrollRect>("Chats/Sheet/Content/Pages/Global/Lines").Content!.AnchoredPosition.Y;

    /// <summary>
    /// Messages count as history unless told otherwise, so they raise no unread count. Times are 20
    /// seconds apart and start in the past: the first is 3980 seconds old, the 46th 3080.
    /// </summary>
    private void Say(uint id, string name, string text, SenderPrefix.Prefix? prefix = null, bool historical = true)
    {
        m_sequence++;
        var chat = new GroupMessage.ChatParams { text = text };
        if (prefix is { } sign)
            chat.sender_prefix = sign;
        Tell(new GroupMessage
        {
            Group = s_room,
            sender = new GroupAddress(Data.Group.Type.Client, id).Repr,
            sender_name = name,
            sequence = m_sequence,
            timestamp_utc = GameTime.UtcNow.ToUnixTimeSeconds() - 4000 + m_sequence * 20,
            historical = historical,
            chat = chat,
        });
    }

    protected override void Play()
    {
        Connect();
        // The same id as in the lines Marlow says below, which makes them the player's own.
        PlayedMap.CurrentMap = new LoadMap { self_client_id = Me };
        (Captain.Level, PlayerName.Name) = (17, "Marlow");
        var line = Add("ChatLine");
        line.Rect.SetInset(RectEdge.Left, 144, 928);
        line.Rect.SetInset(RectEdge.Bottom, 256, 92);
        Add("Chats");
        Then("rooms and what was said", () =>
        {
            // The second room can be read but not written in; a later step changes to it.
            Tell(new ChatChannels
            {
                selected_channel = s_room,
                channels =
                {
                    new ChatChannel { group_id = s_room, name = "MT_CHAT_GLOBAL", readable = true, writable = true },
                    new ChatChannel { group_id = s_room + 1, name = "MT_CHAT_LIGHTHOUSE", readable = true, writable = false },
                },
            });
            // Five speakers take turns, and every third line is the longer one: i = 6 is Captain B
            // with the quest. Together they are more than the window holds, which the scrolling
            // below relies on.
            for (var i = 0; i < 40; i++)
                Say(2000 + (uint)(i % 5), "Captain " + "ABCDE"[i % 5], i % 3 == 0 ? "Two more battles and my quest is done." : "Good wind today.");
            // Holds markup and a format placeholder, which are to be shown as plain characters.
            Say(2001, "Wren", "I take <b>no</b> orders, and {0} of them least of all.");
            Say(Me, "Marlow", "I take Patrol.");
            Say(2002, "Brisk", "Board 4 is nearly done! Who takes the last torpedoes? I can't, mine are all in the bay behind the windmill, and there they stay until somebody dives for them.");
            Say(2003, "Old Tally", "@marlow bring the Heron tonight, we need range.", SenderPrefix.Prefix.MVP);
            Say(Me, "Marlow", "On my way, two minutes. I only have to load the hold and find somebody who watches the parrot, since it bites everybody but me.");
            Say(2004, "Hollis", "Two more for a team battle, who is in?");
        });
        ThenSee("what strangers said before is no news", () => ChatController.Instance!.UnreadCount == 0 && Find("Chats").GetAllInChildren<CountBubble>(true).TrueForAll(badge => badge.Count == 0));
        Then("tap the line in a tutorial", () =>
        {
            // The flag has to be set before the tap, as the tap is what must do nothing during a
            // tutorial.
            Account.Current.IsInTutorial = true;
            Tap(line);
        });
        ThenSee("the tutorial goes on", () => ChatUI.Instance is { SelectedTab: null, Openness: 0 });
        Then("after it", () => Account.Current.IsInTutorial = false, 0);
        Then("tap the line", () => Tap(line), 0.6f);
        ThenSee("the sheet is open", () => ChatUI.Instance!.Openness == 1 && ChatController.Instance!.UnreadCount == 0);
        // Eight times 43 characters, far more than the line has room for, and not historical, so
        // it counts as just said.
        Then("who has much to say", () => Say(2005, "Ulf", string.Concat(Enumerable.Repeat("Who sails with me to the windmill tonight? ", 8)), historical: false));
        // A label at least as wide as it prefers to be isn't cut, so the long text hasn't squeezed
        // the name.
        ThenSee("has a name on the line", () => line.Find("Line/Sender")!.Require<Label>() is { Text: "Ulf" } name && name.Rect.Rect.Width >= name.PreferredWidth);
        Then("a word comes", () => Say(2002, "Brisk", "Me!", historical: false));
        Then("write", () => Tap("Chats/Sheet/Content/Pages/Global/Write/Text"));
        ThenSee("nothing to send", () => !Find<Button>("Chats/Sheet/Content/Pages/Global/Write/Send").Works);
        Then("a line", () => Find<InputField>("Chats/Sheet/Content/Pages/Global/Write/Text").Insert("Wait for me"));
        // The 11 characters already there and 40 times 15 more make 611, so the field has to stop
        // at its limit of 400.
        Then("more than fits", () => Find<InputField>("Chats/Sheet/Content/Pages/Global/Write/Text").Insert(string.Concat(Enumerable.Repeat("and for my dog ", 40))));
        ThenSee("it says so", () => Find<Label>("Chats/Sheet/Content/Pages/Global/Write/Chip/Length").Text == "400 / 400" && Find<Button>("Chats/Sheet/Content/Pages/Global/Write/Send").Works);
        // Takes the first active line, passing over inactive ones. The answer below expects it to
        // be Brisk's, who spoke last.
        Then("the menu of a line", () => Tap(Find("Chats/Sheet/Content/Pages/Global/Lines/Viewport/Content").Children.First(o => o.Active).Find("Bubble")!));
        ThenSee("it can be answered", () => Dialogs.Parent!.Find("Topmost/ChatMessageContextMenu/Reply") is { Active: true });
        ThenEscape();
        // The menu is gone from the tree, not just hidden, while the sheet behind it keeps its
        // tab. So Escape reached the topmost thing and went no further.
        ThenSee("Escape closes it alone", () => Dialogs.Parent!.Find("Topmost/ChatMessageContextMenu") == null && ChatUI.Instance!.SelectedTab != null);
        Then("once more", () => Tap(Find("Chats/Sheet/Content/Pages/Global/Lines/Viewport/Content").Children.First(o => o.Active).Find("Bubble")!));
        Then("answer", () => Tap(Dialogs.Parent!.Find("Topmost/ChatMessageContextMenu/Reply")!));
        ThenSee("the name is written", () => Find<InputField>("Chats/Sheet/Content/Pages/Global/Write/Text").Text == "@Brisk, " && Dialogs.Parent!.Find("Topmost/ChatMessageContextMenu") == null);
        // Position 1 is the top end of the list, where the oldest lines are.
        Then("old lines", () => Find<ZorthScrollRect>("Chats/Sheet/Content/Pages/Global/Lines").VerticalPosition = 1);
        ThenSee("they are far up", () => FarUp > 300);
        // Sending has to bring the list back down, or the player wouldn't see what was just
        // written.
        Then("write there", () => Find<GlobalChatWindow>("Chats/Sheet/Content/Pages/Global").SendMessage());
        ThenSee("the newest are seen again", () => FarUp < 10);
        Then("the other room", () => Find<GlobalChatWindow>("Chats/Sheet/Content/Pages/Global").OnChannelDropdownValueChanged(1));
        // The first tap chooses the tab, and the second one on the same tab closes the sheet; the
        // longer wait lets it slide shut.
        ThenTap("Chats/Sheet/Content/Rail/Premium");
        ThenTap("Chats/Sheet/Content/Rail/Premium", 0.5f);
        ThenSee("the sheet is closed", () => ChatUI.Instance!.Openness == 0 && !Find("Chats/Sheet/Content").Active);
    }
}
