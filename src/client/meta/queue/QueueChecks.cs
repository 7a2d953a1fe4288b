using Zorth.Client.Accounts;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Items;
using Zorth.Client.Platform;
using Zorth.Client.Social.Fleets;
using Zorth.Client.Social.Guilds;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Match = Zorth.Data.MatchType.Type;

namespace Zorth.Client.Meta.Queues;

/// <summary>Checks whether the player can join the queue. If not, a dialog tells why.</summary>
internal static class QueueChecks
{
    /// <summary>The local day on which the player was last reminded of the guild's quests.</summary>
    private const string QuestReminderDay = "guilds.quest_nag_shown_day";

    /// <summary>Returns true, and opens a dialog, if the player can't join the queue for the view's event.</summary>
    public static bool Stop(MatchMakingView view) =>
        StopWithoutWeapon() || StopAtObsoleteItem() || StopAtLockdown() || RemindOfGuildQuests(view) || StopFleet(view) || StopAtOtherQueue(view);

    /// <summary>A ship without a weapon can't go into battle. The dialog offers to open the shipyard.</summary>
    private static bool StopWithoutWeapon()
    {
        if (InventoryController.Instance is not { } inventory || inventory.HasWeapons())
            return false;
        OfferShipyard("MT_NO_WEAPONS", "MI_NO_ATTACK_ITEMS").Show();
        return true;
    }

    private static bool StopAtObsoleteItem()
    {
        if (InventoryController.Instance is not { } inventory
            || inventory.ItemsInContext(inventory.ActiveShip).OfType<InventoryItem>().FirstOrDefault(item => item.ItemData.ObsoleteItem == true) is not { } obsolete)
            return false;
        var dialog = OfferShipyard("MT_OBSOLETE", "MI_OBSOLETE");
        dialog.SetItemIcon(ItemIcon.Create(obsolete).Object);
        dialog.Show();
        return true;
    }

    private static ConfirmationDialog OfferShipyard(string title, string text)
    {
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle(title);
        dialog.SetText(text);
        dialog.SetButtonText("MI_SHIPYARD");
        dialog.SetOk(() =>
        {
            dialog.Pop();
            Doors.Open("shipyard");
        });
        return dialog;
    }

    private static bool StopAtLockdown()
    {
        if (!ServerMaintenance.IsLockdown())
            return false;
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_LOCKDOWN_MATCHMAKING");
        dialog.SetText("MI_LOCKDOWN_MATCHMAKING");
        dialog.SetButtonText("MB_BACK");
        dialog.SetOkToClose();
        dialog.Show();
        return true;
    }

    /// <summary>Reminds the player once a day to select a quest of the guild. Closing the dialog joins the queue.</summary>
    private static bool RemindOfGuildQuests(MatchMakingView view)
    {
        var timedEvent = view.Event;
        if (GroupController.Instance?.GuildInfo == null || QuestsController.GuildQuestState == null || QuestsController.SelectedQuests.Count > 0
            || QuestsController.CountSelectableQuests() == 0 || timedEvent is { ClientData.game_mode_data: not { arena_rules.guild_quest_progression: true } }
            || ArenaController.Instance.IsAlive() || ZorthPrefs.GetInt(QuestReminderDay) >= DateUtil.LocalDay())
            return false;
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_GUILD_QUESTS");
        dialog.SetText("MI_NO_QUEST_SELECTED_BATTLE");
        dialog.SetButtonText("MB_SELECT_NOW");
        dialog.SetOk(() =>
        {
            dialog.Pop();
            Doors.Open("guild-quests");
        });
        dialog.SetClose(() => MatchMakingView.Find()?.GoToMatchmaking(timedEvent));
        dialog.Show();
        ZorthPrefs.SetInt(QuestReminderDay, DateUtil.LocalDay());
        return true;
    }

    /// <summary>Some events don't allow fleets.</summary>
    private static bool StopFleet(MatchMakingView view)
    {
        if (FleetController.Instance?.FleetPeer == null || view.Event?.ClientData.game_mode_data is not { fleeting: false } && !view.IsBattleType(Match.FFA))
            return false;
        ShowFleetDialog("MT_NO_FLEETING", "MI_NO_FLEETING_FLUFF");
        return true;
    }

    /// <summary>The other player in the fleet waits in another queue.</summary>
    private static bool StopAtOtherQueue(MatchMakingView view)
    {
        if (FleetController.Instance?.IsFleetMateWaiting(out var theirs) != true || theirs == view.QueueID)
            return false;
        ShowFleetDialog("MT_DIFFERENT_QUEUE", "MI_DIFFERENT_QUEUE_FLUFF");
        return true;
    }

    private static void ShowFleetDialog(string title, string text)
    {
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle(title);
        dialog.SetText(text);
        dialog.SetIcon(SceneAssets.Get<Sprite>("ui/icon_fleet_up_green"), SceneAssets.Get<Sprite>("ui/boat_icon_kill"));
        dialog.ShowButton(false);
        dialog.Show();
    }
}
