using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>A thing's icon with its name beside it. A click on the icon opens its information dialog.</summary>
public sealed class ItemLabel : Behaviour
{
    [Bound] private SceneObject m_itemIconRoot = null!;
    [Bound] private TextLocalizer m_name = null!;

    public void Prepare(uint itemID) => Prepare(BaseItemIcon.Create(itemID), BaseItemRow.GetRow<BaseItemRow>(itemID)!);

    public void Prepare(string itemID) => Prepare(BaseItemIcon.Create(itemID), BaseItemRow.GetRow<BaseItemRow>(itemID)!);

    /// <param name="icon">Null for a kind of thing that has none, such as a skin.</param>
    private void Prepare(BaseItemIcon? icon, BaseItemRow row)
    {
        m_itemIconRoot.DestroyChildren();
        m_name.TextID = row.Name;
        icon?.DisableDragging();
        icon?.ViewInfoFromClick();
        icon?.FillInto(m_itemIconRoot);
    }
}
