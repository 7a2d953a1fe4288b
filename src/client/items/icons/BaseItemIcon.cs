using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Base class of the icons of things, whether the player owns them or not. An icon can be clicked and dragged.</summary>
public abstract class BaseItemIcon : Behaviour
{
    /// <summary>The player's thing; null if the icon shows only a type of thing.</summary>
    public InventoryItemBase? Item { get; protected set; }

    public uint TypeID { get; protected set; }

    /// <summary>The slot in which the icon lies; null if it is elsewhere.</summary>
    public ItemSlot? Slot { get; set; }

    public BaseItemRow BaseItemData { get; protected set; } = null!;

    /// <summary>Creates the icon of a type of thing; null if that kind has no icon, or if the client's tables don't have it.</summary>
    public static BaseItemIcon? Create(uint id) => BaseItemRow.FindType(id) switch
    {
        BaseItemRow.ItemCategory.Item => ItemIcon.Create(BaseItemRow.GetRow<ItemRow>(id)!),
        BaseItemRow.ItemCategory.Perk => PerkIcon.Create(id),
        BaseItemRow.ItemCategory.Ship => ShipIcon.Create(id),
        BaseItemRow.ItemCategory.Box => BoxIcon.Create(BaseItemRow.GetRow<ItemBoxRow>(id)!),
        BaseItemRow.ItemCategory.Piece => PieceIcon.Create(BaseItemRow.GetRow<ItemPieceRow>(id)!),
        _ => null,
    };

    public static BaseItemIcon? Create(string id) => BaseItemRow.GetRow<BaseItemRow>(id) is { } row ? Create(row.ID) : null;

    /// <summary>Creates the icon of a thing that the player owns; null if that kind has no icon.</summary>
    public static BaseItemIcon? Create(InventoryItemBase item) => item switch
    {
        InventoryItem { BaseData: ShipSkinsRow } => null,
        InventoryItem own => ItemIcon.Create(own),
        InventoryPerk perk => PerkIcon.Create(perk),
        InventoryPiece piece => PieceIcon.Create(piece),
        InventoryBox box => BoxIcon.Create(box),
        InventoryShip ship => ShipIcon.Create(ship),
        _ => null,
    };

    protected static T FromTemplate<T>() where T : BaseItemIcon =>
        (Content.Load<SceneObject>(typeof(T).Name) ?? throw new FileNotFoundException(typeof(T).Name)).CopyDetached().Require<T>();

    protected void SetRow(BaseItemRow row) => (BaseItemData, TypeID) = (row, row.ID);

    public void SetClickAction(Action? onClick)
    {
        var button = Require<Button>();
        button.Clicked.RemoveAll();
        button.Enabled = onClick != null;
        if (onClick != null)
            button.Clicked.Add(onClick);
    }

    public void Click() => Require<Button>().Click();

    /// <param name="alphaOriginal">Opacity of the icon that stays behind during a drag.</param>
    /// <param name="alphaDragged">Opacity of the copy under the pointer.</param>
    public void EnableDragging(bool isDraggable, float alphaOriginal, float alphaDragged)
    {
        if (Get<Draggable>() is not { } source)
        {
            Log.Warning($"Trying to set {Object.Name} draggable but it does not have Draggable component");
            return;
        }
        (source.Enabled, source.AlphaOriginal, source.AlphaDragged) = (isDraggable, alphaOriginal, alphaDragged);
    }

    public void DisableDragging()
    {
        if (Get<Draggable>() is { } source)
            source.Enabled = false;
    }

    /// <summary>Puts the icon into another object, as large as that.</summary>
    public void FillInto(SceneObject place)
    {
        Object.SetParent(place);
        Object.Rect.Fill();
        Object.MoveLast();
    }

    /// <summary>Hides all but the picture, which stands on its lower edge as on a shelf. A perk keeps its border.</summary>
    public void ShowPictureOnly()
    {
        foreach (var part in Object.Children)
        {
            if (part.Name == "Shine")
                part.Get<Image>()?.Enabled = false;
            else if (this is not PerkIcon)
                part.Active = part.Name == "Picture";
        }
        if (Object.Find("Picture") is not { } picture || this is PerkIcon)
            return;
        picture.Rect.Fill();
        picture.Get<Image>()?.Stands = true;
    }

    /// <summary>Creates a glow in the colour of a rarity; null if its template is missing.</summary>
    public static SceneObject? LoadGlowEffect(int rarity, float size)
    {
        var glow = Content.Load<SceneObject>("effects/items/Glow")?.CopyDetached();
        if (glow == null)
            return null;
        glow.Rect.SizeDelta = new System.Numerics.Vector2(size);
        glow.Require<Image>().Colour = ZorthColors.Rarity(rarity);
        return glow;
    }

    /// <summary>Creates the burst of light that appears when a box is opened; null if its template is missing.</summary>
    public static SceneObject? LoadOpenEffect(int rarity)
    {
        var effect = Content.Load<SceneObject>("effects/items/BoxOpen")?.CopyDetached();
        if (effect != null)
            effect.Require<Image>().Colour = ZorthColors.Rarity(rarity);
        return effect;
    }

    /// <summary>Lets a click open the thing's information dialog.</summary>
    public virtual void OpenInfoFromClick(ItemInfoDialog.Mode mode, ItemInfoParams? parameters = null) { }

    /// <summary>Lets a click open the thing's information dialog without actions such as selling.</summary>
    public void ViewInfoFromClick() => OpenInfoFromClick(ItemInfoDialog.Mode.View);

    public virtual void Refresh() { }
}
