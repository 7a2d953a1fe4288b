/*
 * Holds the current tables in static fields and answers questions about configuration values and
 * feature unlocks. Load replaces the tables one after another with newly parsed ones. The
 * configuration getters all go through Find, which scans Config, and the unlock checks scan
 * Captain, so their answers follow whichever table is in the field at that moment.
 */
using Zorth.Data;

namespace Zorth.Rules.Tables;

/// <summary>All tables of the game, and the values of its configuration. Loaded at login; read from the main thread.</summary>
public static class StaticData
{
    /// <summary>
    /// Every table starts empty, so code that runs before Load finds no rows instead of a null
    /// table. Load puts a new object into the field; a reference kept from before still shows the
    /// old rows.
    /// </summary>
    public static DataTable<MapRow> Maps = new(null);
    public static DataTable<ConfigRow> Config = new(null);
    public static DataTable<ItemRow> Items = new(null);
    public static DataTable<ShipRow> Ships = new(null);
    public static DataTable<EffectRow> Effects = new(null);
    public static DataTable<ProjectileRow> Projectiles = new(null);
    public static DataTable<SkillRow> Skills = new(null);
    /// <summary>
    /// Filled from the same text as ItemPerks but with another row type; each type picks up only
    /// the columns it has fields for.
    /// </summary>
    public static DataTable<PerkItemRow> PerkItems = new(null);
    public static DataTable<ItemBoxRow> ItemBoxes = new(null);
    public static DataTable<AchievementRow> Achievements = new(null);
    public static DataTable<BundleRow> Bundles = new(null);
    public static DataTable<OfferBundleRow> OfferBundles = new(null);
    public static DataTable<XPCurveRow> XPCurves = new(null);
    public static DataTable<EvolutionRow> Evolution = new(null);
    public static DataTable<ResourcesRow> Resources = new(null);
    public static DataTable<CrewRow> Crew = new(null);
    public static DataTable<CrewPerksRow> CrewPerks = new(null);
    public static DataTable<ItemPerksRow> ItemPerks = new(null);
    public static DataTable<EffectPerksRow> EffectPerks = new(null);
    public static DataTable<CrewLevelRow> CrewLevels = new(null);
    public static DataTable<TalentRow> Talents = new(null);
    public static DataTable<QuickTrainingDiscountRow> QuickTrainingDiscounts = new(null);
    public static DataTable<TimeToHCRow> TimeToHC = new(null);
    public static DataTable<CaptainRow> Captain = new(null);
    public static DataTable<StatsRow> Stats = new(null);
    public static DataTable<IAPRow> IAPs = new(null);
    public static DataTable<InventoryUpgradePriceRow> InventoryUpgradePrices = new(null);
    public static DataTable<QuestRow> Quests = new(null);
    public static DataTable<QuestStep> QuestSteps = new(null);
    public static DataTable<QuestObjective> QuestObjectives = new(null);
    public static DataTable<LeagueTierRow> LeagueTiers = new(null);
    public static DataTable<LeagueRewardRow> LeagueRewards = new(null);
    public static DataTable<BadgeLevelRow> BadgeLevels = new(null);
    public static DataTable<SeasonRow> Seasons = new(null);
    public static DataTable<MetaQuestRow> MetaQuests = new(null);
    public static DataTable<CurrencyPackRow> CurrencyPacks = new(null);
    public static DataTable<LevelCostRow> LevelCosts = new(null);
    public static DataTable<ItemPieceRow> ItemPieces = new(null);
    public static DataTable<LevelScrapRow> LevelScraps = new(null);
    public static DataTable<BoxUIDescriptionRow> BoxUIDescriptions = new(null);
    public static DataTable<GachaUIDescriptionRow> GachaUIDescriptions = new(null);
    public static DataTable<CatalogRow> Catalogs = new(null);
    public static DataTable<StoreItemRow> StoreItems = new(null);
    /// <summary>
    /// Shares its row type with StoreItems, so the type's PostProcess hook serves both tables, and
    /// static state it keeps is common to them.
    /// </summary>
    public static DataTable<StoreItemRow> TransmuteItems = new(null);
    public static DataTable<NameCharactersRow> NameCharacters = new(null);
    public static DataTable<GuildQuestBoostRow> GuildQuestBoosts = new(null);
    public static DataTable<RaffleBoardRow> RaffleBoards = new(null);
    public static DataTable<CaptainLevelRewardRow> CaptainLevelRewards = new(null);
    public static DataTable<OfferPlacementRow> OfferPlacements = new(null);
    public static DataTable<LoadingTipRow> LoadingTips = new(null);
    public static DataTable<DevFitRow> DevFits = new(null);
    public static DataTable<UnlockRow> Unlocks = new(null);
    public static DataTable<TutorialRow> Tutorials = new(null);
    public static DataTable<ShipLevelRow> ShipLevels = new(null);
    public static DataTable<SlotTypeRow> SlotTypes = new(null);
    public static DataTable<ShipSlotsRow> ShipSlots = new(null);
    public static DataTable<ShipSlotPointsRow> ShipSlotPoints = new(null);
    public static DataTable<ShipSkinsRow> ShipSkins = new(null);

    /// <summary>
    /// Loads all tables. The order counts: of items with the same text id the one loaded last is found. A table without
    /// a file is empty; any other failure ends the load.
    /// </summary>
    /// <param name="read">The text of a table by its name, or null.</param>
    public static void Load(Func<string, string?> read) => BaseItemRow.Load(() => LoadTables(read));

    /// <summary>
    /// Each field is replaced as soon as its own table is ready. If one table throws, those above
    /// it are already new and those below it are still the previous ones.
    /// </summary>
    private static void LoadTables(Func<string, string?> read)
    {
        // The field is assigned only after the constructor returns. While PostProcess runs, the
        // field therefore still holds the previous table, and the hook must use the table passed
        // to it.
        void Table<T>(string name, ref DataTable<T> table) where T : BaseRow, IRow<T>, new() => table = new DataTable<T>(read(name));

        // A PostProcess that reads another table sees the new rows only if that table stands
        // earlier in this list; otherwise it gets those of the previous load, or none on the
        // first. Check this before moving a line.
        Table("maps", ref Maps);
        Table("config", ref Config);
        Table("items", ref Items);
        Table("ships", ref Ships);
        Table("effects", ref Effects);
        Table("projectiles", ref Projectiles);
        Table("skills", ref Skills);
        Table("item_perks", ref PerkItems);
        Table("boxes", ref ItemBoxes);
        Table("achievements", ref Achievements);
        Table("bundles", ref Bundles);
        Table("offer_bundles", ref OfferBundles);
        Table("xp_curve", ref XPCurves);
        Table("evolution", ref Evolution);
        Table("resources", ref Resources);
        Table("crew", ref Crew);
        Table("crew_perks", ref CrewPerks);
        Table("item_perks", ref ItemPerks);
        Table("effect_perks", ref EffectPerks);
        Table("crew_levels", ref CrewLevels);
        Table("talents", ref Talents);
        Table("quick_training_discounts", ref QuickTrainingDiscounts);
        Table("time_to_HC", ref TimeToHC);
        Table("captain", ref Captain);
        Table("stats", ref Stats);
        Table("iaps", ref IAPs);
        Table("inventory_upgrade_prices", ref InventoryUpgradePrices);
        Table("quests", ref Quests);
        Table("quest_steps", ref QuestSteps);
        Table("quest_objectives", ref QuestObjectives);
        Table("league_tiers", ref LeagueTiers);
        Table("league_rewards", ref LeagueRewards);
        Table("badge_levels", ref BadgeLevels);
        Table("seasons", ref Seasons);
        Table("meta_quests", ref MetaQuests);
        Table("currency_packs", ref CurrencyPacks);
        Table("level_costs", ref LevelCosts);
        Table("item_pieces", ref ItemPieces);
        Table("level_scrap", ref LevelScraps);
        Table("box_ui_descriptions", ref BoxUIDescriptions);
        Table("gacha_box_ui_descriptions", ref GachaUIDescriptions);
        Table("client_catalogs", ref Catalogs);
        Table("store_items", ref StoreItems);
        // Loaded after store_items, so PostProcess of StoreItemRow sees this table second.
        Table("transmute_items", ref TransmuteItems);
        Table("name_characters", ref NameCharacters);
        Table("guild_quest_boosts", ref GuildQuestBoosts);
        Table("raffle_boards", ref RaffleBoards);
        Table("captain_level_rewards_ui", ref CaptainLevelRewards);
        Table("offer_placements", ref OfferPlacements);
        Table("loading_tips", ref LoadingTips);
        Table("dev_fits", ref DevFits);
        Table("unlocks", ref Unlocks);
        Table("tutorials", ref Tutorials);
        Table("ship_levels", ref ShipLevels);
        Table("slot_types", ref SlotTypes);
        Table("ship_slots", ref ShipSlots);
        Table("ship_slot_points", ref ShipSlotPoints);
        Table("ship_skins", ref ShipSkins);
    }

    /// <summary>
    /// Scans from the top on each call, so the first row counts if a key occurs twice. Keys are
    /// case-sensitive. Callers that need a value in a tight loop do better to keep it.
    /// </summary>
    private static ConfigRow? Find(string key)
    {
        foreach (var row in Config)
        {
            if (row.Key == key)
                return row;
        }
        return null;
    }

    /// <summary>
    /// The strict form for keys that must exist: a missing one throws, and the message names the
    /// getter and the key, as in "GetConfigInt(some_key)".
    /// </summary>
    private static ConfigRow Find(string key, string caller) =>
        Find(key) ?? throw new FindSingleException("No element found for " + caller + "(" + key + ")");

    /// <summary>
    /// Throws in two cases: the key is missing, or its row has no U32Val. An empty cell is not
    /// taken as 0.
    /// </summary>
    public static uint GetConfigUInt(string key) => Find(key, nameof(GetConfigUInt)).U32Val!.Value;

    /// <summary>
    /// Signed numbers share the unsigned column, so the bits are reinterpreted: 4294967295 gives
    /// -1. The unchecked cast keeps values above int.MaxValue from throwing in a checked build.
    /// </summary>
    public static int GetConfigInt(string key) => unchecked((int)Find(key, nameof(GetConfigInt)).U32Val!.Value);

    /// <summary>
    /// Flags are stored as numbers too: 0 is false and any other value is true.
    /// </summary>
    public static bool GetConfigBool(string key) => Find(key, nameof(GetConfigBool)).U32Val!.Value != 0;

    /// <summary>
    /// Reads a column of its own; a key that has only a U32Val throws here.
    /// </summary>
    public static float GetConfigFloat(string key) => Find(key, nameof(GetConfigFloat)).FloatVal!.Value;

    /// <summary>
    /// Only a missing key throws; a row without a text gives null, so callers must handle that.
    /// </summary>
    public static string? GetConfigString(string key) => Find(key, nameof(GetConfigString)).StringVal;

    /// <summary>
    /// The fallback covers both a missing key and a row whose U32Val is empty. A stored 0 is a real
    /// value and is returned.
    /// </summary>
    public static uint GetConfigUIntOrDefault(string key, uint fallback) => Find(key)?.U32Val ?? fallback;

    /// <summary>
    /// Only the stored value is reinterpreted as signed; the fallback is returned as it is.
    /// </summary>
    public static int GetConfigIntOrDefault(string key, int fallback) => Find(key)?.U32Val is { } value ? unchecked((int)value) : fallback;

    /// <summary>
    /// A stored 0 gives false even if the fallback is true.
    /// </summary>
    public static bool GetConfigBoolOrDefault(string key, bool fallback) => Find(key)?.U32Val is { } value ? value != 0 : fallback;

    public static float GetConfigFloatOrDefault(string key, float fallback) => Find(key)?.FloatVal ?? fallback;

    /// <summary>The text of a configuration key. The fallback is used only if the key is missing; a key without a text gives null.</summary>
    public static string? GetConfigStringOrDefault(string key, string? fallback) => Find(key) is { } row ? row.StringVal : fallback;

    /// <summary>The captain level that unlocks a feature, or null if it is open to all.</summary>
    public static int? GetUnlockLevel(Unlock.Bit unlock)
    {
        // Rows are taken in table order, not sorted by level. If two rows list the feature, the
        // upper one decides, even if its LevelID is higher.
        foreach (var row in Captain)
        {
            if (row.Unlocks.Contains(unlock))
                return row.LevelID;
        }
        return null;
    }

    /// <summary>
    /// The same search over ClientUnlocks, a separate list with its own enumeration; a feature in
    /// one list says nothing about the other.
    /// </summary>
    public static int? GetUnlockLevel(CaptainRow.ClientUnlock unlock)
    {
        foreach (var row in Captain)
        {
            if (row.ClientUnlocks.Contains(unlock))
                return row.LevelID;
        }
        return null;
    }

    /// <summary>
    /// A feature that no row lists counts as unlocked, which also holds for all features while
    /// Captain is empty. The level itself is enough: with an unlock level of 5, captain level 5
    /// gives true and 4 gives false.
    /// </summary>
    public static bool IsUnlocked(Unlock.Bit unlock, int captainLevel) => GetUnlockLevel(unlock) is not { } level || captainLevel >= level;

    public static bool IsUnlocked(CaptainRow.ClientUnlock unlock, int captainLevel) => GetUnlockLevel(unlock) is not { } level || captainLevel >= level;
}
