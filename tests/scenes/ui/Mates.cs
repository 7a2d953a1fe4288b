/*
 * Tells the harbour a friend's doings one after another and checks which balloons appear and
 * vanish. TellFleet sends each change about the same friend, and IsSeen reads the result from the
 * hub. The order matters: the nudge is dismissed by the first fleet, and the mate can only wait
 * once the second fleet exists.
 */
using Zorth.Client.Social.Fleets;
using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Scenes;

/// <summary>What the harbour tells of friends: that one is there, who asks to sail together, and that the mate waits for the battle.</summary>
public sealed class Mates : GuildScene
{
    private static readonly MemberInfo s_friend = Card(7);

    /// <summary>
    /// The reason for removal goes along with each event, also with those that remove nothing.
    /// </summary>
    private void TellFleet(FleetStateChange.Event what) =>
        Tell(new FleetStateChange { peer = s_friend.id, peer_info = s_friend, @event = what, remove_reason = FleetStateChange.RemoveReason.WITHDRAW });

    /// <summary>
    /// The balloon has to exist in the harbour even while hidden, as a path that finds nothing
    /// would throw.
    /// </summary>
    private bool IsSeen(string balloon) => Hub.Find("Harbour/" + balloon)!.Active;

    protected override void Visit()
    {
        Listen<FleetController>();
        // Preferences can outlast a run. A 1 left from an earlier one would mark the nudge as
        // dismissed before the scene begins.
        ZorthPrefs.DeleteKey("Fleets.NudgeDismissed");
        Then("a friend comes", () =>
        {
            // Friendship and presence come in two messages that are joined by the friend's id.
            Tell(new Friends { friends = { new Friend { status = FriendStatus.Status.MUTUAL, info = s_friend } } });
            Tell(new OnlineStatus { context = OnlineStatusContext.Context.FRIENDS, online = { new OnlineEntry { user_id = s_friend.id } } });
        }, 0.5f);
        ThenSee("the player hears what friends are for", () => IsSeen("FleetInvitation/Nudge"));
        Then("the player asks one, who comes", () => TellFleet(FleetStateChange.Event.FLEET_CREATED));
        // Gone for good and not just hidden: the 1 is what remembers it.
        ThenSee("that is all there was to know", () => !IsSeen("FleetInvitation/Nudge") && ZorthPrefs.GetInt("Fleets.NudgeDismissed") == 1);
        Then("the friend goes", () => TellFleet(FleetStateChange.Event.FLEET_REMOVED));
        Then("the friend asks", () => TellFleet(FleetStateChange.Event.INVITE_RECEIVED), 0.5f);
        ThenSee("and is heard", () => IsSeen("FleetInvitation/Balloon"));
        Then("and thinks better of it", () => TellFleet(FleetStateChange.Event.INVITE_REMOVED));
        ThenSee("nothing is left", () => !IsSeen("FleetInvitation/Balloon") && !IsSeen("FleetInvitation/Count"));
        Then("they sail together after all", () => TellFleet(FleetStateChange.Event.FLEET_CREATED));
        Then("the mate is ready", () => Tell(new QueueState { state = QueueState.State.WAITING_FOR_YOU }), 0.5f);
        ThenSee("and waits", () => IsSeen("MateWaits/Balloon"));
    }
}
