/*
 * Fills a popup with a crew member's icon and an xp value and puts it in the queue of
 * notifications.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Crews;

/// <summary>A notification that a crew member's training is complete. Not shown during tutorials.</summary>
public sealed class CrewCompletedPopup : NotificationPopup
{
    [Bound] private Image m_icon = null!;
    [Bound] private TextLocalizer m_text = null!;

    public static void ShowLevelUp(int xp, string? icon)
    {
        // Make comes last in the condition, so during a tutorial no popup is even created; if it
        // returns null, nothing is shown.
        if (Account.Current.IsInTutorial || PlayedMap.MapData?.Type == Data.MapType.Type.TUTORIAL || Make<CrewCompletedPopup>("CrewCompletedPopup") is not { } popup)
            return;
        popup.m_icon.Sprite = SceneAssets.GetOrDefault<Sprite>(icon);
        popup.m_text.SetTextAndArguments("MI_CREW_TRAINING_COMPLETED_POPUP", xp);
        popup.Enqueue();
    }
}
