using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Quests;
using Zorth.Rules.Tables;
using Trigger = Zorth.Data.QuestTrigger.Trigger;

namespace Zorth.Client.Items;

/// <summary>Shows the picture of a quest, on a background in the colour of its kind of objective.</summary>
public sealed class QuestPicture : Behaviour
{
    [Bound] private Image m_icon = null!;
    [Bound] private Image? m_ground;

    public void Prepare(QuestRow row)
    {
        // The row names either an item, whose icon is shown, or a sprite.
        UIUtils.SetSprite(m_icon, BaseItemRow.GetRow<ItemRow>(row.Icon)?.Icon ?? row.Icon);
        if (m_ground != null)
            m_ground.Sprite = SceneAssets.Get<Sprite>("progress/" + GroundOf(QuestRules.ObjectivesOf(QuestRules.StepOf(row.Steps[0]))[0].Trigger));
    }

    private static string GroundOf(Trigger trigger) => trigger switch
    {
        Trigger.DAMAGE or Trigger.DESTROY_SHIP => "cutSink",
        Trigger.WIN or Trigger.EARN_CURRENCY or Trigger.LEVEL_UP_ITEM or Trigger.FUSE_ITEM or Trigger.COMPLETE_DAILY_QUEST or Trigger.INFAMY or Trigger.CAPTAIN_LEVEL => "cutWin",
        _ => "cutSea",
    };
}
