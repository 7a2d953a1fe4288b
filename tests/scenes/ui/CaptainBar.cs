/*
 * Shows the bar for one captain and changes step by step what it has to tell: badge, guild, name,
 * and a mate who joins and leaves. Guild and fleet news go in as messages through Tell, to the
 * controllers listened to at the start, while name and badge are set directly. After a change of
 * badge, guild or name ShowNow is run again; fleet news is checked without that. The order
 * matters, because checks build on the guild and mate left by earlier steps.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Meta.Hub;
using Zorth.Client.Platform;
using Zorth.Client.Social.Fleets;
using Zorth.Client.Social.Guilds;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>The captain over the harbour, and who sails along.</summary>
public sealed class CaptainBar : GameScene
{
    /// <summary>
    /// The notices are checked against this: the name "Brine", and a white tower because the mate
    /// has a guild.
    /// </summary>
    private static readonly MemberInfo s_mate = new()
    {
        id = 7,
        name = "Brine",
        captain_level = 12,
        badge = 1,
        country = Countries.CodeOf("FI"),
        infamy = 812,
        guild_name = "The Long Tide",
        guild_tag = "TIDE"
    };

    private void TellFleet(FleetStateChange.Event what, FleetStateChange.RemoveReason reason = default)
    {
        var message = new FleetStateChange { peer = s_mate.id, peer_info = s_mate, @event = what };
        // Without a reason the field stays unset, rather than being sent with the default value.
        if (reason != default)
            message.remove_reason = reason;
        Tell(message);
    }

    protected override void Play()
    {
        (Captain.Level, Captain.XP, Captain.Infamy, Captain.Badge) = (4, (uint)StaticData.Captain.Where(row => row.LevelID <= 4).Sum(row => row.XPReq) + 90, 1284, 1);
        PlayerName.Name = "Marlow";
        Listen<GroupController>();
        Listen<FleetController>();
        var bar = Add("TopBar").Require<TopBar>();
        string Text(string path) => Find<Label>("TopBar/" + path).Text;

        // Without a harbour it waits; here it is told to show itself.
        Then("the harbour is there", () => bar.StartRoutine(bar.ShowNow()), 2);
        ThenSee("the captain is shown", () => (Text("Captain/Names/Name"), Text("Captain/Level/Label"), Text("League/Infamy")) == ("Marlow", "4", "1284"));
        // XP holds all that the levels up to 4 ask for and 90 more; the bar has to show just the
        // part within the level.
        ThenSee("so is the experience of this level", () => Text("Captain/Xp/Text").StartsWith("90 / "));
        // Each turn of the loop has its own badge variable, so a step that runs after the loop
        // still sets the badge it was made for.
        foreach (var badge in StaticData.BadgeLevels)
        {
            Then($"badge {badge.BadgeLevel}", () =>
            {
                Captain.Badge = badge.BadgeLevel;
                bar.StartRoutine(bar.ShowNow());
            }, 0.1f);
            ThenSee("it has a face of its own", () => Find<Image>("TopBar/Captain/Portrait/Icon").Sprite == Content.Load<Sprite>(AssetPaths.CaptainIcons + badge.Icon));
        }
        // Has to stand before the join, while no membership has been told.
        ThenSee("there is no guild", () => !Find("TopBar/Captain/Names/Guild").Active);

        Then("join a guild", () => Tell(new GroupMembership
        {
            info = new GroupInfo { Group = new GroupAddress(Data.Group.Type.Guild, 3).Repr, properties = new Data.Group.Properties { name = "The Long Tide", tag = "TIDE" } },
        }), 0.1f);
        Then("the bar follows", () => bar.StartRoutine(bar.ShowNow()), 0.5f);
        ThenSee("its name stands there", () => Text("Captain/Names/Guild/Tag") == "The Long Tide [TIDE]");
        Then("a name of 16 letters", () =>
        {
            // With the space this makes 16 letters. Beside "Marlow" the guild stood as "The Long
            // Tide [TIDE]"; now the captain's name takes the room and only "[TIDE]" may be left.
            PlayerName.Name = "Marlow Whitewood";
            bar.StartRoutine(bar.ShowNow());
        }, 0.5f);
        ThenSee("it is whole, and the guild makes do with its tag", () => Text("Captain/Names/Guild/Tag") == "[TIDE]");

        Then("sail with a mate", () => TellFleet(FleetStateChange.Event.FLEET_CREATED), 1);
        ThenSee("a notice tells who it is", () => Find("TopBar/Formed").Active && Text("Formed/Player/Name") == "Brine");
        ThenSee("who has a guild", () => Find<Image>("TopBar/Formed/Player/Tower").Colour == Colour.White);
        // Only time passes here: the notice has to go by itself, while the mate's name stays under
        // Fleet.
        Then("it goes", () => { }, 3);
        ThenSee("the mate stays", () => !Find("TopBar/Formed").Active && Text("Fleet/Peer") == "Brine");
        Then("the mate leaves", () => TellFleet(FleetStateChange.Event.FLEET_REMOVED, FleetStateChange.RemoveReason.DISBAND_BY_OTHER), 1);
        ThenSee("another notice", () => Find("TopBar/Disbanded").Active && Text("Disbanded/Text").Contains("Brine"));
        Then("all fades", () => { }, 5);
        // The mate's name goes by fading, so its alpha is checked and not whether it is active.
        ThenSee("nobody is left", () => !Find("TopBar/Disbanded").Active && Find<Label>("TopBar/Fleet/Peer").Tint.A == 0);

        Then("sail together again", () => TellFleet(FleetStateChange.Event.FLEET_CREATED), 0.5f);
        // The reason decides: DISBAND_BY_OTHER raised a notice above, DISBAND_BY_US must raise
        // none, as the captain knows already.
        Then("and leave the mate", () => TellFleet(FleetStateChange.Event.FLEET_REMOVED, FleetStateChange.RemoveReason.DISBAND_BY_US), 1);
        ThenSee("that is no news", () => !Find("TopBar/Formed").Active && !Find("TopBar/Disbanded").Active);
        Then("ask once more", () => TellFleet(FleetStateChange.Event.INVITE_SENT));
        Then("who doesn't want to", () => TellFleet(FleetStateChange.Event.INVITE_REMOVED, FleetStateChange.RemoveReason.REJECT));
        ThenSee("says so", () => Find("TopBar/Disbanded").Active && Text("Disbanded/Text") == "Brine can't sail with you now");
        Then("news when the harbour has just been hidden", () =>
        {
            // The bar is called directly while it is switched off, and with null for the mate's
            // details. No check follows: it is enough that both calls come through.
            bar.Object.Active = false;
            bar.Refresh();
            bar.OnFleetStatusChanged(s_mate.id, FleetController.FleetStatus.FLEET_CREATED, null);
        });
    }
}
