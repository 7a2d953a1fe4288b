using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Items;

/// <summary>One thing that a player owns, made from the server's message about it and updated by later ones.</summary>
public abstract class InventoryItemBase
{
    // Values of Context: where the thing is kept. From 0 on it is the number of the ship that it is fitted to; the ship itself has the index ShipItself there.
    public const int Nowhere = -3;
    public const int Grid = -1;
    public const int Overflow = -2;
    public const int Skins = -4;
    public const int ShipItself = -2;

    public uint TemporaryID { get; private set; }

    public uint TypeID { get; private set; }

    public uint PowerScore { get; private set; }

    public int Context { get; set; } = Nowhere;

    public int Index { get; set; } = -1;

    public BaseItemRow BaseData { get; protected set; } = null!;

    public Item ProtoItem { get; private set; } = null!;

    public bool IsFittedToShip => Context >= 0;

    /// <summary>What it adds to the power of its ship.</summary>
    public virtual int Power => 0;

    private protected virtual int Count => 1;

    /// <summary>The price at which the whole stack can be sold.</summary>
    public Price SalePrice => new(BaseData.SellCurrency, (int)BaseData.SellPrice * Count);

    /// <summary>What the player gets for taking it apart; null if that isn't possible.</summary>
    public LevelScrapRow? Scrap
    {
        get
        {
            var output = (BaseData as ItemRow)?.SalvageOutput ?? (BaseData as ItemPieceRow)?.SalvageOutput;
            var level = (this as InventoryItem)?.Level ?? 1;
            return string.IsNullOrEmpty(output) ? null : StaticData.LevelScraps.SingleOrDefault(row => row.ID == output && row.Level == level);
        }
    }

    /// <summary>Makes the object for a message; null for a type that isn't kept in an inventory or that these tables don't know.</summary>
    public static InventoryItemBase? Create(Item item)
    {
        InventoryItemBase? made = BaseItemRow.FindType(item.type) switch
        {
            BaseItemRow.ItemCategory.Item or BaseItemRow.ItemCategory.Skin => new InventoryItem(),
            BaseItemRow.ItemCategory.Perk => new InventoryPerk(),
            BaseItemRow.ItemCategory.Ship => new InventoryShip(),
            BaseItemRow.ItemCategory.Box => new InventoryBox(),
            BaseItemRow.ItemCategory.Piece => new InventoryPiece(),
            _ => null,
        };
        made?.Refresh(item);
        return made;
    }

    /// <summary>Takes over what the server says of the thing. A message without a context sets it to <see cref="Nowhere"/>.</summary>
    public virtual void Refresh(Item item)
    {
        ProtoItem = item;
        if (item.transient_idSpecified)
            TemporaryID = item.transient_id;
        if (item.typeSpecified)
        {
            TypeID = item.type;
            BaseData = BaseItemRow.GetRow<BaseItemRow>(item.type) ?? throw new KeyNotFoundException($"There is no item {item.type}");
        }
        Context = item.contextSpecified ? item.context : Nowhere;
        Index = item.indexSpecified ? item.index : -1;
        if (item.power_scoreSpecified)
            PowerScore = item.power_score;
    }

    /// <param name="slot">A slot of a ship; null for a place in the inventory.</param>
    public virtual bool CanBeFittedTo(ShipSlotsRow? slot) => false;

    public void ClearTemporaryId() => TemporaryID = 0;

    public static int CompareByIndex(InventoryItemBase a, InventoryItemBase b) => a.Index.CompareTo(b.Index);

    public static int CompareByContext(InventoryItemBase a, InventoryItemBase b) => a.Context.CompareTo(b.Context);

    /// <summary>The base value of a stat, without perks and crew. Throws if the thing has no such stat.</summary>
    public float StatByAttribute(PerksAttribute.Attribute attribute)
    {
        SkillRow Skill() => ((InventoryItem)this).Skill!;
        return attribute switch
        {
            PerksAttribute.Attribute.COOLDOWN => Skill().Cooldown,
            PerksAttribute.Attribute.MAX_RANGE => Skill().MaxRange!.Value,
            PerksAttribute.Attribute.PROJECTILE_SPEED => Skill().ProjectileSpeed!.Value,
            PerksAttribute.Attribute.PROJECTILE_COUNT => Skill().ProjectileCount!.Value,
            PerksAttribute.Attribute.BASE_VALUE => ((InventoryItem)this).ItemData.ValueBase,
            PerksAttribute.Attribute.CLIP_SIZE => Skill().ClipSize!.Value,
            PerksAttribute.Attribute.REFLECTION => this is InventoryItem item ? item.ItemData.Reflection ?? 0 : 0,
            PerksAttribute.Attribute.VALUE or PerksAttribute.Attribute.PROC_RATE or PerksAttribute.Attribute.DURATION
                or PerksAttribute.Attribute.BLAST_RADIUS or PerksAttribute.Attribute.AIMING_SPREAD => 0,
            PerksAttribute.Attribute.SPEED => ((InventoryShip)this).ShipData.Speed,
            PerksAttribute.Attribute.AGILITY => ((InventoryShip)this).ShipData.Agility,
            PerksAttribute.Attribute.TURRET_ANGULAR_VELOCITY => ((InventoryShip)this).ShipData.TurretAngularVelocity,
            _ => throw new ArgumentOutOfRangeException(nameof(attribute), attribute, "This stat has no bare value"),
        };
    }
}
