using System.Globalization;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>A slot for a perk on an item. It holds a perk, is free, or is locked until a later stage of the item.</summary>
public sealed class PerkSlot : Behaviour
{
    [Bound] private SceneObject m_place = null!;
    [Bound] private Label m_value = null!;
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private SceneObject m_emptyIcon = null!;
    [Bound] private SceneObject m_plus = null!;
    [Bound] private SceneObject m_lockIcon = null!;
    [Bound] private SceneObject m_highlight = null!;
    [Bound] private Image m_ground = null!;
    [Bound] private Sprite? m_free;
    [Bound] private Sprite? m_locked;
    private InventoryItem? m_item;

    public int Index { get; private set; }

    public PerkIcon? Icon { get; private set; }

    public void Prepare(InventoryItem item, int index)
    {
        (m_item, Index) = (item, index);
        Prepare();
    }

    private void Prepare()
    {
        m_place.DestroyChildren();
        Icon = null;
        m_lockIcon.Active = false;
        if (m_item is { } item && Index < item.Perks.Count)
        {
            Icon = PerkIcon.Create(item.Perks[Index]);
            Icon.DisableDragging();
            Icon.OpenInfoFromClick(item, Index);
            Icon.FillInto(m_place);
            var bonus = CrewPerksRow.Get(ItemPerksRow.Get(item.Perks[Index]).Perks[0]);
            m_value.SetText(() => PerkInfoDialog.ValueOf(bonus));
            m_text.SetTextAndArguments(bonus.Description);
        }
        ShowPlaceholder(Icon == null);
    }

    protected override void OnEnable() => this.Listen(InventoryController.OnRemove, OnRemove);

    public void OnRemove(InventoryItemBase item)
    {
        if (item != m_item)
            return;
        m_item = null;
        Prepare();
    }

    public void ShowPlaceholder(bool show)
    {
        m_emptyIcon.Active = m_plus.Active = show;
        m_value.Object.Active = !show;
        if (!show)
            return;
        m_ground.Sprite = m_free;
        m_text.SetTextAndArguments("MT_ADD_PERK");
    }

    /// <summary>Shows the slot as free but not usable, for an item that the player doesn't own.</summary>
    public void ShowUnusable()
    {
        m_plus.Active = false;
        m_ground.Sprite = m_locked;
        m_text.SetTextAndArguments("MI_ROOM_FOR_PERK");
    }

    /// <summary>Sets what a click on the slot does; null for nothing. The perk's own click action is removed.</summary>
    public void SetClickable(Action? onClick)
    {
        Icon?.SetClickAction(null);
        var button = Require<Button>();
        button.Clicked.RemoveAll();
        button.Enabled = onClick != null;
        if (onClick != null)
            button.Clicked.Add(onClick);
    }

    public void ShowHighlight(bool show) => m_highlight.Active = show;

    /// <param name="stage">The item's stage that unlocks the slot.</param>
    public void SetLocked(ItemRow stage)
    {
        ShowPlaceholder(true);
        m_emptyIcon.Active = false;
        m_lockIcon.Active = true;
        m_ground.Sprite = m_locked;
        m_text.SetTextAndArguments("TOOLTIP_PERKSLOT", stage.Evolution.ToString(CultureInfo.InvariantCulture));
    }
}
