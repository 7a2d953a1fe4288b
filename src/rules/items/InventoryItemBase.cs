using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Rules.Items;

/// <summary>One owned thing, built from the server's record and refreshed in place when it comes again.</summary>
public abstract class InventoryItemBase
{
    // Places: nowhere, the grid, the overflow row, skins; 0 and up is a ship, which itself lies at index -2.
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

    /// <summary>What the whole stack fetches.</summary>
    public Price SalePrice => new(BaseData.SellCurrency, (int)BaseData.SellPrice * Count);

    /// <summary>What is left of it when it is taken apart; null for what can't be.</summary>
    public LevelScrapRow? Scrap
    {
        get
        {
            var output = (BaseData as ItemRow)?.SalvageOutput ?? (BaseData as ItemPieceRow)?.SalvageOutput;
            var level = (this as InventoryItem)?.Level ?? 1;
            return string.IsNullOrEmpty(output) ? null : StaticData.LevelScraps.SingleOrDefault(row => row.ID == output && row.Level == level);
        }
    }

    /// <summary>Null for a thing that isn't kept here, or that only the server's tables have.</summary>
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

    /// <summary>A record without a place moves the thing to nowhere.</summary>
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

    public virtual bool CanBeFittedTo(ShipSlotsRow? slot) => false;

    public void ClearTemporaryId() => TemporaryID = 0;

    public static int CompareByIndex(InventoryItemBase a, InventoryItemBase b) => a.Index.CompareTo(b.Index);

    public static int CompareByContext(InventoryItemBase a, InventoryItemBase b) => a.Context.CompareTo(b.Context);

    /// <summary>The bare value of a stat, before perks and crew.</summary>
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
