using System.Globalization;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Shows all stages of an item's evolution in a row, and marks its current one.</summary>
public sealed class ItemStages : Behaviour
{
    [Bound] private SceneObject m_stage = null!;
    [Bound] private List<Sprite> m_grounds = [];

    /// <summary>The sprite that marks a stage with as many dots as its number.</summary>
    public static Sprite? DotsOf(ItemRow stage) => Content.Load<Sprite>("ship-and-crew/dots" + stage.Evolution.ToString(CultureInfo.InvariantCulture));

    public void Prepare(ItemRow row)
    {
        Object.DestroyImmediateChildren();
        var path = row.ItemEvoPath.Select(BaseItemRow.GetRow<ItemRow>).OfType<ItemRow>().ToList();
        Object.Active = path.Count > 1;
        foreach (var stage in path)
        {
            var tile = m_stage.Copy(Object);
            tile.Active = true;
            // The current and the next stage have backgrounds of their own.
            tile.Require<Image>().Sprite = m_grounds[stage.Evolution == row.Evolution ? 1 : stage.Evolution == row.Evolution + 1 ? 2 : 0];
            tile.Find("Picture")!.Require<Image>().Sprite = ItemIcon.LoadIcon(stage);
            tile.Find("Dots")!.Require<Image>().Sprite = DotsOf(stage);
            tile.Require<ControlGroup>().Opacity = stage.Evolution > row.Evolution + 1 ? 0.55f : 1;
            tile.Require<ToolTip>().SetArguments(stage.Evolution.ToString(CultureInfo.InvariantCulture));
        }
    }
}
