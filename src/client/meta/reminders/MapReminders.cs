using System.Globalization;
using Zorth.Engine;
using Zorth.Platform;
using Zorth.Tables;

namespace Zorth.Meta;

/// <summary>Leaves the harbour's reminders behind when a map goes: the next one may know nothing of them.</summary>
public sealed class MapReminders : Behaviour
{
    protected override void OnDestroy()
    {
        LocalNotifications.ClearAll();
        AddLocalNotificationsToQueue();
    }

    /// <summary>What the harbour knows to come while the player is away.</summary>
    public static void AddLocalNotificationsToQueue()
    {
        if (EventController.Instance is { } events && ZorthOptions.GetBool("notifications.events"))
            events.AddEventLocalNotificatinsToQueue();
        if (ZorthOptions.GetBool("notifications.training_complete") && CrewController.CurrentlyTraining() is { } member && CrewRow.Get(member.id) is { } row)
        {
            var text = Localization.Instance.Get("LOCAL_NOTIFICATION_CREW_READY_TRAINING")!;
            var level = (member.level + 1).ToString(CultureInfo.CurrentCulture);
            LocalNotifications.Enqueue(text.Replace("{0}", Localization.Instance.Get(row.Name)).Replace("{1}", level), CrewController.TrainingFinishes);
        }
    }
}
