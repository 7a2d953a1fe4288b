using System.Globalization;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>An item's way: all that it has been and can become, on a rope.</summary>
public sealed class ItemStages : Behaviour
{
    [Bound] private SceneObject m_stage = null!;
    [Bound] private List<Sprite> m_grounds = [];

    /// <summary>A stage's mark, in the middle of its place.</summary>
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
            // One that it has been, its own, the next, and what is still far.
            tile.Require<Image>().Sprite = m_grounds[stage.Evolution == row.Evolution ? 1 : stage.Evolution == row.Evolution + 1 ? 2 : 0];
            tile.Find("Picture")!.Require<Image>().Sprite = ItemIcon.LoadIcon(stage);
            tile.Find("Dots")!.Require<Image>().Sprite = DotsOf(stage);
            tile.Require<ControlGroup>().Opacity = stage.Evolution > row.Evolution + 1 ? 0.55f : 1;
            tile.Require<ToolTip>().SetArguments(stage.Evolution.ToString(CultureInfo.InvariantCulture));
        }
    }
}
