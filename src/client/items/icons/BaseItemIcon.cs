using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>The picture of a thing, owned or from the catalogue; it can be tapped and dragged.</summary>
public abstract class BaseItemIcon : Behaviour
{
    /// <summary>Null for a thing of the catalogue.</summary>
    public InventoryItemBase? Item { get; protected set; }

    public uint TypeID { get; protected set; }

    /// <summary>Where the icon lies.</summary>
    public ItemSlot? Slot { get; set; }

    public BaseItemRow BaseItemData { get; protected set; } = null!;

    /// <summary>The icon of any thing; null for a kind that has none, and for a thing that only the server's tables have.</summary>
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

    /// <summary>The icon of an owned thing.</summary>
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

    /// <param name="alphaOriginal">Opacity of what stays behind.</param>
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

    /// <summary>Lays the icon over all of a place.</summary>
    public void FillInto(SceneObject place)
    {
        Object.SetParent(place);
        Object.Rect.Fill();
        Object.MoveLast();
    }

    /// <summary>Leaves only the picture, standing on its lower edge, as on a shelf. A perk keeps the border that it is known by.</summary>
    public void StandFree()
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

    /// <summary>The light behind a precious thing; null if its template is missing.</summary>
    public static SceneObject? LoadGlowEffect(int rarity, float size)
    {
        var glow = Content.Load<SceneObject>("effects/items/Glow")?.CopyDetached();
        if (glow == null)
            return null;
        glow.Rect.SizeDelta = new System.Numerics.Vector2(size);
        glow.Require<Image>().Colour = ZorthColors.Rarity(rarity);
        return glow;
    }

    /// <summary>What bursts out of an opened box.</summary>
    public static SceneObject? LoadOpenEffect(int rarity)
    {
        var effect = Content.Load<SceneObject>("effects/items/BoxOpen")?.CopyDetached();
        if (effect != null)
            effect.Require<Image>().Colour = ZorthColors.Rarity(rarity);
        return effect;
    }

    /// <summary>Lets a tap tell about the thing.</summary>
    public virtual void OpenInfoFromClick(ItemInfoDialog.Mode mode, ItemInfoParams? parameters = null) { }

    /// <summary>Lets a tap tell about the thing, with nothing to be done to it.</summary>
    public void LookFromClick() => OpenInfoFromClick(ItemInfoDialog.Mode.View);

    public virtual void Refresh() { }
}
