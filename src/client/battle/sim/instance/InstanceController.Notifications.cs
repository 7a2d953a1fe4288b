/*
 * Queues local notifications for events and for the end of a crew member's training, each only if
 * its option is on.
 */
using Zorth.Meta;
using Zorth.Platform;
using Zorth.Tables;

namespace Zorth.Battle;

// What calls the player back when he is away: the harbour knows when it comes.
public sealed partial class InstanceController
{
    public void AddLocalNotificationsToQueue()
    {
        if (EventController.Instance is { } events && ZorthOptions.GetBool("notifications.events"))
            events.AddEventLocalNotificatinsToQueue();
        if (CrewController.Training is { } member && ZorthOptions.GetBool("notifications.training_complete"))
        {
            // The text names the level that the training leads to: a member at level 4 gives "5".
            // The crew table's name is itself a key for Localization.
            var text = Localization.Instance.Get("LOCAL_NOTIFICATION_CREW_READY_TRAINING")!
                .Replace("{0}", Localization.Instance.Get(CrewRow.Get(member.id).Name))
                .Replace("{1}", (member.level + 1).ToString(System.Globalization.CultureInfo.InvariantCulture));
            LocalNotifications.Enqueue(text, CrewController.TrainingFinishes);
        }
    }
}
