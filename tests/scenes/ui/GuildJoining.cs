/*
 * Leads a player without a guild through the list of found guilds: one to join, one that must be
 * asked and refuses, one that no longer exists, and at last the founding of a new one. Visit tells
 * the steps, while TellGuilds and the local Say play the server's part through Tell. Guild ids tie
 * it together: row i of the list has address 100 + i, and a card is filled only by an answer for
 * the guild that was tapped.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Reminders;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Roles = Zorth.Data.Group.MemberFlags;

namespace Zorth.Scenes;

/// <summary>Without a guild: looking for one, and founding one's own.</summary>
public sealed class GuildJoining : GuildScene
{
    /// <summary>A server forgets a text's value.</summary>
    internal override string[] MeantSo => ["/ConfirmationDialog/Text"];

    /// <summary>
    /// Sorted by falling rating. Visit taps rows by position and answers with fixed ids, so moving
    /// the first three rows breaks its steps: row 0 is guild 100, row 1 is 101 and row 2 is 102.
    /// </summary>
    private static readonly (string Name, string Tag, uint Members, uint Rating)[] s_guilds =
    [
        ("Gannet Club", "GAN", 24, 38120), ("Tideborn", "TIDE", 24, 31840), ("Northern Lights", "AUR", 19, 27455), ("Salt & Rope", "SALT", 30, 24900),
        ("The Long Wake", "WAKE", 22, 21360), ("Driftwood", "DRFT", 11, 9820), ("Harbour Cats", "MEOW", 17, 8715), ("Old Sextant", "SXT", 8, 6230), ("Paper Boats", "FOLD", 12, 900),
    ];

    private void TellGuilds()
    {
        var found = new GuildSearchResults { status = GuildSearchResults.SearchStatus.STATUS_OK };
        for (var i = 0; i < s_guilds.Length; i++)
        {
            var (name, tag, members, rating) = s_guilds[i];
            // The flags go round by row: 0, 1, 2, 0 and so on, so that nine guilds show three of
            // each kind.
            found.guilds.Add(new GuildSearchResults.Guild
            {
                address = AddressOf((uint)i + 100),
                member_count = members,
                capacity = 30,
                rating = rating,
                properties = new Group.Properties { name = name, tag = tag, flags = i % 3 }
            });
        }
        Tell(found);
    }

    protected override void Visit()
    {
        Then("the server tells that there is none", () => Tell(new NoGroup { type = Group.Type.Guild }), 0.3f);
        Then("open the door", () => Tap(Hub.Find("Harbour/BottomMiddleButtons/GuildButton")!), 0.2f);
        Then("guilds come", TellGuilds, 0.4f);
        Then("look at one", () => Tap(Guild.Find("Out/List/Viewport/Content")!.Children[0]), 0.4f);
        // Guild 177 isn't the one that was tapped, as after a late answer to an earlier look. The
        // card has to go on loading until 100 answers.
        Then("another guild's answer", () => Tell(MakeGuild(177, 3, null)));
        ThenSee("it isn't taken for this one", () => Top("Loading").Active);
        Then("its own", () => Tell(MakeGuild(100, 18, null)), 0.3f);
        ThenSee("the player can join", () => Top("Content/Act/Join").Active);
        ThenTapTop("Close");
        Then("one that wants to be asked", () => Tap(Guild.Find("Out/List/Viewport/Content")!.Children[2]), 0.4f);
        // One object serves the card, the request and the refusal, so that all of them name the
        // same guild and properties.
        var wary = MakeGuild(102, 18, null);
        wary.properties.flags = (int)Group.GroupFlags.GROUP_BYREQUEST;
        // Fills in the guild and the sender that these messages share; the caller adds only the
        // part that makes it a request or a refusal.
        void Say(Action<GroupMessage> fill)
        {
            var message = new GroupMessage { Group = wary.Group, sender = new GroupAddress(Group.Type.Client, PlayedMap.PlayerID).Repr };
            fill(message);
            Tell(message);
        }
        Then("its card", () =>
        {
            // Told empty and ahead of the card: no request stands yet, so the card can offer to
            // ask.
            Tell(new StandingGroupRequests());
            Tell(wary);
        }, 0.3f);
        ThenTapTop("Content/Act/Ask");
        Then("the request is known", () => Say(message => message.join = new GroupMessage.JoinParams { joiner = 1, is_request = true, Group = wary.Group, group_properties = wary.properties }));
        // Asking left a dialog above the card. It has to go before Top can look at the card's
        // buttons again.
        Then("it is sent", () => DialogManager.Instance!.CloseCurrent(), 0.4f);
        ThenSee("it waits", () => Top("Content/Act/Sent").Active && !Top("Content/Act/Ask").Active);
        Then("they say no", () => Say(message => message.deny = new GroupMessage.DenyParams { joiner = 1, denied_group = wary.Group, denied_name = "Marlow" }), 0.8f);
        ThenSee("which is told, and one may ask again", () => Engine.Scenes.FindOne<ReminderPopup>() != null && Top("Content/Act/Ask").Active);
        ThenTapTop("Close");
        Then("look at another", () => Tap(Guild.Find("Out/List/Viewport/Content")!.Children[1]), 0.4f);
        // The error takes the guild's card away and leaves its message, hence a stack of exactly
        // one.
        Then("which is no more", () => Tell(new GroupError { error = GroupError.Code.NO_GROUP }), 0.3f);
        ThenSee("only that is left to read", () => DialogManager.Instance is { DialogsInStack: 1, TopMostDialog: ConfirmationDialog });
        Then("it is read", () => DialogManager.Instance!.CloseCurrent(), 0.4f);
        // The text has a place for a value, and none is sent. It must then appear as it stands in
        // the table, which is what MeantSo allows for.
        Then("a server names a text and forgets its value", () => Tell(new GroupError { error = GroupError.Code.UNKNOWN, localization_id = "GUILD_KICK_CONFIRMATION" }), 0.3f);
        ThenSee("the text stands there all the same", () =>
            DialogManager.Instance!.TopMostDialog!.Object.Find("Text")!.Require<Label>().Text == Localization.Instance.Get("GUILD_KICK_CONFIRMATION"));
        Then("that is read too", () => DialogManager.Instance!.CloseCurrent(), 0.4f);
        ThenTapIn("Out/Own/Found");
        Then("type", () =>
        {
            // A field is activated before it takes text, so each one gets its turn.
            Top("Form/Name/Field").Require<InputField>().Activate();
            Top("Form/Name/Field").Require<InputField>().Insert("Night Herons");
            Top("Form/Tag/Field").Require<InputField>().Activate();
            // Small letters and a hyphen on purpose: the field raises the letters and drops the
            // hyphen, which makes OWL.
            Top("Form/Tag/Field").Require<InputField>().Insert("ow-l");
            Top("Form/Words/Field").Require<InputField>().Activate();
            Top("Form/Words/Field").Require<InputField>().Insert("We sail after sunset and never wake the crew.");
        }, 0.2f);
        ThenSee("the tag has capitals only", () => Top("Form/Tag/Field").Require<InputField>().Text == "OWL");
        Then("the server agrees with two", () => Tell(new GuildNameAvailability { guild_name_available = true, guild_tag_available = false, guild_description_available = true }), 0.3f);
        ThenSee("which isn't enough", () => !Top("Form/Create").Require<ControlGroup>().Interactable);
        // This answer speaks only of the tag. The agreement to name and words from the answer
        // before must still hold, or Create would stay closed and no fee would be paid.
        Then("and with all", () => Tell(new GuildNameAvailability { guild_tag_available = true }), 0.3f);
        ThenTapTop("Form/Create");
        // The fee is gone before the server confirms the guild, which it does only in the next
        // step.
        ThenSee("the fee is paid", () => ZorthResources.Get(ResourceType.Type.SC_CREW) == 440);
        Then("the guild is there", () => Tell(new GroupMembership { info = MakeGuild(1, 0, Roles.MEMBER_LEADER) }), 0.4f);
        ThenSee("with its pages", () => Guild.Find("In")!.Active && !Guild.Find("Out")!.Active);
    }
}
