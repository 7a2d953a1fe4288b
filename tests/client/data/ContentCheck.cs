/*
 * Reads the tables, texts, templates and pictures that come with the game and checks them against
 * one another. A test walks through rows, adds a line to m_problems for whatever is wrong, and
 * calls Report at its end, so one run tells many problems instead of the first. File reads a table
 * once and keeps it for the length of the test. Its CsvFile has the header as row 0, and Lines
 * holds the line on which the row of the same index begins. The lists at the top say which columns
 * refer to what, which values must be unique and which keys must be set.
 */
using System.Text.RegularExpressions;
using Zorth.Client.Platform;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Tests;

/// <summary>Loads every table and text of the game and names whatever doesn't fit together by file and line.</summary>
public sealed class ContentCheck
{
    /// <summary>
    /// A target is written table.column, and | joins alternatives: a value is right when it stands
    /// in any one of them.
    /// </summary>
    private const string Items = "items.IDText|ships.IDText|item_perks.IDText|boxes.IDText|item_pieces.IDText|ship_skins.IDText";
    private const string Perks = "crew_perks.IDText|effect_perks.IDText";
    private const string Groups = "skills.Group|stats.Group|ships.Group";
    /// <summary>
    /// A marker without a dot. EveryReferenceLeadsSomewhere must replace it before it cuts targets
    /// at their dot, since a target without one makes the cut throw; a new marker needs a case
    /// there too.
    /// </summary>
    private const string Text = "text";
    /// <summary>
    /// Looked up through Templates.FileOf instead of a set of values, so its empty set of targets
    /// is no reason to skip the check.
    /// </summary>
    private const string Template = "template";

    /// <summary>Columns whose cells name something: a text, a template, or a row of another table by one of its columns.</summary>
    private static readonly (string Table, string Columns, string Target)[] s_references =
    [
        ("maps", "Name", Text),
        ("items", "Name Description ValueName", Text),
        ("items", "CurveID", "xp_curve.CurveID"),
        ("items", "TypeID", "skills.ID|stats.ID"),
        ("items", "LevelCostID", "level_costs.CostID"),
        ("items", "Prefab", Template),
        ("items", "ItemEvoPath ValueGroupMaxItem", "items.IDText"),
        ("items", "SlotCategory", "slot_types.Type"),
        ("ships", "Name Description", Text),
        ("ships", "Prefab DeadPrefab DeathEffect", Template),
        ("ships", "Skills", "skills.ID"),
        ("ship_levels", "ShipID", "ships.IDText"),
        ("ship_slots", "ShipID", "ships.IDText"),
        ("ship_slots", "ToolTip", Text),
        ("ship_slots", "Types", "slot_types.Type"),
        ("ship_slot_points", "ShipID", "ships.IDText"),
        ("ship_slot_points", "Type", "slot_types.Type"),
        ("ship_skins", "Name Description", Text),
        ("ship_skins", "ShipType", "ships.IDText"),
        ("slot_types", "ColourName", Text),
        ("effects", "BuffPerk", "effect_perks.IDText|projectiles.ProjectileID"),
        ("effects", "Skill", "skills.ID|projectiles.ProjectileID"),
        ("effects", "Visual", Template),
        ("projectiles", "Visual", Template),
        ("skills", "DurationEffect ProcRateEffect TickIntervalEffect", "effects.EffectID"),
        ("stats", "Perks", Perks),
        ("item_perks", "Name ItemName", Text),
        ("item_perks", "Perks", Perks),
        ("item_perks", "FittingGroup", Groups),
        ("crew_perks", "SkillGroup", Groups),
        ("effect_perks", "SkillGroup", Groups),
        ("crew_perks", "Description SkillGroupName AttributeValueFormat", Text),
        ("crew", "Name Description", Text),
        ("crew", "ItemID", Items),
        ("crew_levels", "IDText", "crew.IDText"),
        ("crew_levels", "Talents", "talents.TalentID"),
        ("talents", "PerkID", Perks),
        ("talents", "TalentDescription IconDescription", Text),
        ("evolution", "SourceID TargetID Materials", Items),
        ("item_pieces", "Name", Text),
        ("item_pieces", "CombinesInto", Items + "|client_catalogs.ID"),
        ("store_items", "ItemID", Items),
        ("transmute_items", "ItemID", Items),
        ("client_catalogs", "ItemID", Items),
        ("boxes", "Name Description", Text),
        ("box_ui_descriptions", "IDText", "boxes.ContentDescription|level_scrap.ContentDescription"),
        ("box_ui_descriptions", "PreDescription Description GachaDescription", Text),
        ("boxes", "ContentDescription", "box_ui_descriptions.IDText"),
        ("level_scrap", "ContentDescription", "box_ui_descriptions.IDText"),
        ("items", "SalvageOutput", "level_scrap.ID"),
        ("item_pieces", "SalvageOutput", "level_scrap.ID"),
        ("gacha_box_ui_descriptions", "BoxID", "boxes.IDText"),
        ("gacha_box_ui_descriptions", "Name Type Description", Text),
        ("bundles", "Items", Items),
        ("offer_bundles", "Name Description", Text),
        ("offer_bundles", "ItemBundleID", "bundles.BundleID"),
        ("offer_bundles", "IAPID", "iaps.ID"),
        ("iaps", "BundleID", "bundles.BundleID"),
        ("resources", "ResourceName Description Fluff TypeDescription OverflowText", Text),
        ("resources", "ShipID", "ships.IDText"),
        ("resources", "IAPs", "iaps.ID"),
        ("captain", "RewardBundleID", "bundles.BundleID"),
        ("captain_level_rewards_ui", "LevelID", "captain.LevelID"),
        ("captain_level_rewards_ui", "Text", Text),
        ("unlocks", "Level", "captain.LevelID"),
        ("league_tiers", "Name Description", Text),
        ("league_rewards", "RewardBundle", "bundles.BundleID"),
        ("league_rewards", "LeagueTier", "league_tiers.TierID"),
        ("achievements", "Name Description", Text),
        ("achievements", "Reward", "bundles.BundleID"),
        ("guild_quest_boosts", "Name Description", Text),
        ("quests", "Name", Text),
        ("quests", "Steps", "quest_steps.TextID"),
        ("quests", "RewardItem", Items),
        ("quest_steps", "Description", Text),
        ("quest_steps", "Objectives", "quest_objectives.TextID"),
        ("quest_objectives", "Description", Text),
        ("tutorials", "Text", Text),
        ("loading_tips", "TextID", Text),
    ];

    /// <summary>Columns that no two rows may share a value in; several together, parted by spaces.</summary>
    private static readonly string[] s_unique =
    [
        "maps.ID", "config.Key", "items.ID", "items.IDText", "ships.ID", "ships.IDText", "boxes.ID", "boxes.IDText", "item_perks.ID",
        "item_perks.IDText", "item_pieces.ID", "item_pieces.IDText", "ship_skins.ID", "ship_skins.IDText", "effects.ID", "effects.EffectID",
        "skills.SkillID", "skills.ID", "projectiles.ProjectileID", "stats.ID", "crew.ID", "crew.IDText", "talents.TalentID", "crew_perks.ID",
        "crew_perks.IDText", "effect_perks.ID", "effect_perks.IDText", "captain.LevelID", "resources.ResourceID", "slot_types.Type", "xp_curve.CurveID",
        "bundles.BundleID", "quests.ID", "quests.TextID",
        "quest_steps.TextID", "quest_objectives.TextID", "league_tiers.TierID", "iaps.ID", "achievements.ID Tier",
    ];

    /// <summary>Keys that the game reads without a default, by the column that must hold the value.</summary>
    private static readonly (string Column, string Keys)[] s_strictKeys =
    [
        ("FloatVal", "COMBAT_END_WAIT COMBAT_MAX_WAIT COMBAT_PRE_BATTLE_WAIT COMBAT_TIME_LIMIT GLOBAL_COOLDOWN PREMIUM_TRAINING_SPEED_FACTOR SHOP_HURRY_MULTIPLIER"),
        ("U32Val", "ENABLE_GUILDS CHAT_MESSAGE_MAXBYTES CHAT_PUBLIC_MAXLEN DEFAULT_INVENTORY_SLOTS GUILD_DESC_MAXLEN GUILD_DESC_MINLEN GUILD_FOUNDING_FEE "
            + "GUILD_NAME_MAXLEN GUILD_NAME_MINLEN GUILD_TAG_MAXLEN GUILD_TAG_MINLEN INVENTORY_ROW_SIZE PLAYER_NAME_MAXLEN PLAYER_NAME_MINLEN "
            + "SEASON_REWARDS_RANKED_REQUIREMENT CAPTURE_POINT_REQUIREMENT DEFAULT_INVENTORY_RESERVE_SLOTS SUBSCRIPTION_PEARLS"),
        ("StringVal", "GUILD_BRACKET_COLOUR GUILD_NAME_RESTRICTIONS_VALIDATORS GUILD_TAG_COLOUR GUILD_TAG_VALIDATOR"),
    ];

    /// <summary>
    /// A table that wasn't found is kept as null, so it isn't looked for again. EveryCellCanBeRead
    /// also takes the presence of a key as the sign that reading is over.
    /// </summary>
    private readonly Dictionary<string, CsvFile?> m_files = [];
    private readonly List<string> m_problems = [];

    /// <summary>
    /// Within this class the name hides System.IO.File, which has to be written in full where it is
    /// meant.
    /// </summary>
    private CsvFile? File(string name)
    {
        // The entry is added after Read has returned, not before; the log handler in
        // EveryCellCanBeRead depends on this order.
        if (!m_files.TryGetValue(name, out var file))
            m_files[name] = file = CsvFile.Read(name);
        return file;
    }

    /// <summary>
    /// Collected problems fail nothing until this runs, so it has to come after the last check of a
    /// test. The count covers all problems, while the list stops at 200 to stay readable.
    /// </summary>
    private void Report()
    {
        if (m_problems.Count > 0)
            Assert.Fail($"{m_problems.Count} problems in the content:\n" + string.Join('\n', m_problems.Take(200)));
    }

    /// <summary>
    /// Lets the game's own loader read the tables and turns the errors it logs into problems with a
    /// place. Two checks follow for things looked up in the files themselves: unknown attributes
    /// and lines that end too early.
    /// </summary>
    [Fact]
    public void EveryCellCanBeRead()
    {
        // The table that the loader asked for last. Errors are charged to it, which is right as
        // long as the loader finishes one table before it asks for the next.
        var current = "";
        void Heard(LogLevel level, string text)
        {
            // What is still being read here is read once more by the game.
            if (level != LogLevel.Error || !m_files.ContainsKey(current))
                return;
            var row = Regex.Match(text, @" failed on row (\d+) ");
            var line = row.Success ? File(current)!.Lines[int.Parse(row.Groups[1].Value)] : int.Parse("0" + Regex.Match(text, @"^Line (\d+) ").Groups[1].Value);
            m_problems.Add($"{File(current)?.Path ?? current}:{line}: {text}");
        }

        Log.Written += Heard;
        try
        {
            StaticData.Load(name =>
            {
                // Must be set before File is called, because reading the table can log errors at
                // once.
                current = name;
                return File(name)?.Text;
            });
        }
        catch (Exception e)
        {
            // An exception ends the loading, so it becomes one problem of the current table and
            // the checks below still run.
            m_problems.Add($"{File(current)?.Path ?? current}: {e.Message}");
        }
        finally
        {
            // The event is static: a handler left on it would go on hearing the log of later
            // tests.
            Log.Written -= Heard;
        }
        // A word that the game doesn't know yet is read as none.
        foreach (var file in new[] { File("crew_perks")!, File("effect_perks")! })
        {
            // IsDefined compares a string with the names exactly, so a word in other capitals is
            // reported too.
            foreach (var (cell, line) in file.Cells("Attribute").Where(cell => !Enum.IsDefined(typeof(PerksAttribute.Attribute), cell.Value)))
                m_problems.Add($"{file.Path}:{line}: Attribute \"{cell}\" is none of {string.Join(", ", Enum.GetNames<PerksAttribute.Attribute>())}");
        }
        // OfType leaves out the null entries of tables that don't exist.
        foreach (var file in m_files.Values.OfType<CsvFile>())
        {
            // A null cell is a column that the line never reached, unlike an empty one. IndexOf
            // finds the first: with the header ID,Name,Icon and the line "1,x" the problem names
            // Icon.
            foreach (var (row, line) in file.Rows.Zip(file.Lines).Where(pair => pair.First.Contains(null)))
                m_problems.Add($"{file.Path}:{line}: the line ends before its column {file.Rows[0][Array.IndexOf(row, null)]}: a comma is missing");
        }
        Report();
    }

    /// <summary>
    /// Takes three rounds: the references of s_references, the doors, and the columns of s_unique.
    /// </summary>
    [Fact]
    public void EveryReferenceLeadsSomewhere()
    {
        foreach (var (table, columns, target) in s_references)
        {
            if (File(table) is not { } file)
                continue;
            // Pools the values of all alternatives, so one lookup decides whether a name is known
            // in any of them.
            var targets = new HashSet<string>();
            foreach (var part in (target switch { Text => "localization.0", Template => "", _ => target }).Split('|', StringSplitOptions.RemoveEmptyEntries))
            {
                var dot = part.IndexOf('.');
                // Texts are known by their first column, whatever its header says. Elsewhere a
                // target cell may hold a list: "A;B" offers both A and B.
                if (File(part[..dot]) is { } other)
                    targets.UnionWith(part == "localization.0" ? other.Rows.Skip(1).Select(row => row[0]!) : other.Cells(part[(dot + 1)..]).SelectMany(cell => cell.Value.Split(';')));
            }
            // Without a single value to compare with, as when the target table is missing, each
            // cell would be reported; the row is passed over instead.
            if (targets.Count == 0 && target != Template)
                continue;
            var lack = target switch { Text => "has no text", Template => "is not in content/templates", _ => "is not in " + target };
            // Here the columns are checked one by one; in s_unique, columns parted by spaces form
            // one joint key.
            foreach (var column in columns.Split(' '))
            {
                foreach (var (cell, line) in file.Cells(column))
                {
                    // A text or template is named by the whole cell. Other cells may list several
                    // names, parted by semicolons or line breaks, and each must be found.
                    foreach (var value in target is Text or Template ? [cell] : cell.Split(';', '\n'))
                    {
                        if (target == Template ? Templates.FileOf(value) == null : !targets.Contains(value))
                            m_problems.Add($"{file.Path}:{line}: {column} names \"{value}\", which {lack}");
                    }
                }
            }
        }
        // Doors aren't rows of a table, so s_references can't describe them and Doors.Exists is
        // asked instead.
        foreach (var (cell, line) in File("captain_level_rewards_ui")!.Cells("Door").Where(cell => !Doors.Exists(cell.Value)))
            m_problems.Add($"content/tables/captain_level_rewards_ui.csv:{line}: \"{cell}\" is no [Door]");
        foreach (var name in s_unique)
        {
            var dot = name.IndexOf('.');
            if (File(name[..dot]) is not { } file)
                continue;
            var seen = new Dictionary<string, int>();
            // For "achievements.ID Tier" the cells come joined, so "7 1" and "7 2" are different
            // values although the ID repeats.
            foreach (var (cell, line) in file.Cells(name[(dot + 1)..]))
            {
                if (!seen.TryAdd(cell, line))
                    m_problems.Add($"{file.Path}:{line}: {name[(dot + 1)..]} \"{cell}\" stands in line {seen[cell]} already");
            }
        }
        Report();
    }

    [Fact]
    public void TheConfigurationHasEveryKeyThatIsReadWithoutADefault()
    {
        if (File("config") is not { } file)
            return;
        foreach (var (column, keys) in s_strictKeys)
        {
            // The name must be in the header: with -1 the lookup below would throw at the first
            // key that has a row.
            var at = Array.IndexOf(file.Rows[0], column);
            foreach (var key in keys.Split(' '))
            {
                // A key without a row and a key with an empty cell in this column both end as null
                // or empty here, and are told alike.
                if (string.IsNullOrEmpty(file.Rows.Find(row => row[0] == key)?[at]))
                    m_problems.Add($"{file.Path}: {key} has no {column}");
            }
        }
        Report();
    }

    /// <summary>What is fired without a flash makes no sound either, and a shot that nothing removes flies on through whatever it hits.</summary>
    [Fact]
    public void EveryShotIsSeenAndHeardAndEnds()
    {
        if (File("effects") is not { } file)
            return;
        // Finds a column by its header, so the order of columns in the file doesn't matter.
        int At(string column) => Array.IndexOf(file.Rows[0], column);
        for (var i = 1; i < file.Rows.Count; i++)
        {
            // "is var row" always matches and just names the row. Only lines that spawn something
            // on activation need a Visual.
            if (file.Rows[i] is var row && row[At("Reason")] == "ACTIVATE" && row[At("ProcAction")] == "SPAWN" && string.IsNullOrEmpty(row[At("Visual")]))
                m_problems.Add($"{file.Path}:{file.Lines[i]}: {row[At("EffectID")]} has no Visual, so it fires without flash and sound");
        }
        if (File("skills") is not { } skills)
            return;
        // Collects which skill does what at which moment. The header goes in as well, but no
        // needed pair has the reason "Reason", so it can't match.
        var does = file.Rows.Select(row => (row[At("Skill")], row[At("Reason")], row[At("ProcAction")])).ToHashSet();
        for (var i = 1; i < skills.Rows.Count; i++)
        {
            string? Cell(string column) => skills.Rows[i][Array.IndexOf(skills.Rows[0], column)];
            // The aiming decides what a skill needs. INSTANT needs nothing; the others need a
            // spawn and a removal at enemies and terrain. The last removal comes with LIFETIME for
            // LINE and with COLLISION_WATER for the rest.
            var (id, aiming) = (Cell("ID"), Cell("Aiming"));
            (string, string)[] needed = aiming == "INSTANT" ? []
                : [("ACTIVATE", "SPAWN"), ("COLLISION_ENEMY", "REMOVE"), ("COLLISION_TERRAIN", "REMOVE"), (aiming == "LINE" ? "LIFETIME" : "COLLISION_WATER", "REMOVE")];
            foreach (var (reason, action) in needed.Where(effect => !does.Contains((id, effect.Item1, effect.Item2))))
                m_problems.Add($"{skills.Path}:{skills.Lines[i]}: {id} has no line in effects.csv that does {action} at {reason}");
        }
        Report();
    }

    /// <summary>What a ship lacks in other tables shows late: in the shipyard, in battle, or when somebody has paid for her.</summary>
    [Fact]
    public void EveryShipHasAllThatAShipNeeds()
    {
        // Tests can't rely on one another's order, so this one fills StaticData itself, from the
        // same cached text that the line numbers belong to.
        StaticData.Load(name => File(name)?.Text);
        // Ships are paired with lines by position, header skipped. This holds while
        // StaticData.Ships has one entry per row, in the order of the file.
        foreach (var (ship, line) in StaticData.Ships.Zip(File("ships")!.Lines.Skip(1)))
        {
            void Tell(string problem) => m_problems.Add($"{File("ships")!.Path}:{line}: {ship.IDText} {problem}");

            if (ShipNumbers.Of(ship.IDText) == 0)
                Tell("has the ID 0, which stands for no ship: her skins couldn't be worn");

            var levels = StaticData.ShipLevels.Where(row => row.ShipID == ship.IDText).Select(row => row.Level);
            // The levels that occur for any ship are the measure for all: if the table knows 1 to
            // 3 and this ship has 1 and 3, she lacks 2. A new level for one ship therefore calls
            // for a line for the others.
            var missing = StaticData.ShipLevels.Select(row => row.Level).Distinct().Except(levels).ToList();
            if (missing.Count > 0)
                Tell("has no line in ship_levels.csv for level " + string.Join(", ", missing));

            // The order matters, because skills and slots are matched by position below.
            var slots = StaticData.ShipSlots.Where(row => row.ShipID == ship.IDText).OrderBy(row => row.Index).ToList();
            // PASSIVE slots take no skill, so they mustn't count in the comparison with the ship's
            // Skills.
            var active = slots.FindAll(slot => !slot.Types.Contains("PASSIVE"));
            // A skill is judged by its item, whose ID is the skill's with "_R1_E1" behind it. A
            // null marks a skill without such an item and is reported below.
            var items = ship.Skills.ConvertAll(skill => BaseItemRow.GetRow<ItemRow>(skill + "_R1_E1"));
            // The counts are compared before the pairs, because Zip stops at the shorter list:
            // three skills would otherwise pass on two slots if the first two fit.
            if (slots.Count == 0)
                Tell("has no line in ship_slots.csv");
            else if (items.Count != active.Count || items.Zip(active).Any(pair => pair.First == null || !pair.Second.Accepts(pair.First)))
                Tell($"has the Skills \"{string.Join(';', ship.Skills)}\"; her slots take one each of {string.Join(", ", active.Select(slot => string.Join('/', slot.Types)))}");

            // A lookup gives an empty group for a type it doesn't hold, so Sum gives 0 there
            // instead of an exception; several rows of one type add up.
            var points = StaticData.ShipSlotPoints.Where(row => row.ShipID == ship.IDText).ToLookup(row => row.Type, row => row.Points);
            if (points.Count == 0)
                Tell("has no line in ship_slot_points.csv");
            // Without any points the ship was reported just above, so the types aren't gone
            // through one by one.
            foreach (var type in points.Count == 0 ? [] : slots.SelectMany(slot => slot.Types).Distinct())
            {
                // The ship must be able to carry her own items together: two of one category that
                // cost 2 and 3 need 5 points. A type that none of them uses still needs 1.
                var needed = Math.Max(1, items.Where(item => item?.SlotCategory == type).Sum(item => item!.SlotCost));
                if (points[type].Sum() < needed)
                    Tell($"has {points[type].Sum()} points for {type} in ship_slot_points.csv, and needs {needed}");
            }

            var told = StaticData.CaptainLevelRewards.Where(row => row.Text == ship.IDText).Select(row => row.LevelID).ToList();
            // A ship in the shipyard with a requirement above 1 must be told of once, at just that
            // level: for 5 the list has to be [5], and [4] or [5, 5] fails. For other ships it
            // must be empty.
            if (!told.SequenceEqual(ship is { InShipyard: true, CaptainRequirement: > 1 } ? [ship.CaptainRequirement] : []))
                Tell($"is unlocked by level {ship.CaptainRequirement}; captain_level_rewards_ui.csv tells of her at {(told.Count == 0 ? "none" : string.Join(", ", told))}");

            // A currency without a ShipID is open to all ships; one that belongs to a ship may
            // only buy that ship.
            if (StaticData.Resources.FirstOrDefault(row => row.ResourceID == ship.BuyCurrency)?.ShipID is { Length: > 0 } other && other != ship.IDText)
                Tell($"costs {ship.BuyCurrency}, the pieces of {other}");
        }
        Report();
    }

    /// <summary>Pictures that rows name; a name without a folder is an item or a resource.</summary>
    [Fact]
    public void EveryPictureExists()
    {
        // IDs of items and resources pass as picture names without a file of that name.
        var things = File("items")!.Cells("IDText").Concat(File("resources")!.Cells("ResourceID")).Select(cell => cell.Value).ToHashSet();
        (string Table, string Columns)[] pictures =
        [
            ("items", "Icon ValueIcon"), ("item_perks", "Icon SkillGroupIcon"), ("ship_skins", "Icon"), ("resources", "Icon"), ("boxes", "Icon"), ("box_ui_descriptions", "Icon"),
            ("crew", "Icon"), ("talents", "Image Icon"), ("effect_perks", "BuffIcon"), ("quests", "Icon"), ("achievements", "Icon"), ("league_tiers", "Icon"), ("captain", "HeroIcon"),
            ("captain_level_rewards_ui", "Icon"), ("loading_tips", "Icon"), ("guild_quest_boosts", "Icon"), ("offer_bundles", "Icon"), ("maps", "LoadingScreen"),
        ];
        foreach (var (table, columns) in pictures)
        {
            if (File(table) is not { } file)
                continue;
            foreach (var column in columns.Split(' '))
            {
                foreach (var (cell, line) in file.Cells(column))
                {
                    // The set is asked first, so Sprite.Load runs only for names that must be
                    // files.
                    if (!things.Contains(cell) && Sprite.Load(cell) == null)
                        m_problems.Add($"{file.Path}:{line}: {column} \"{cell}\" is not in content/sprites");
                }
            }
        }
        Report();
    }

    /// <summary>A screen would show the bare id.</summary>
    [Fact]
    public void EveryTextThatATemplateNamesExists()
    {
        // Texts are known by the first column.
        var texts = File("localization")!.Rows.Select(row => row[0]).ToHashSet();
        foreach (var path in Templates.AllPaths())
        {
            var lines = System.IO.File.ReadAllLines(Templates.FileOf(path)!);
            for (var i = 0; i < lines.Length; i++)
            {
                // An id or TextID is checked whatever it looks like, unless it contains a $. The
                // other attributes may hold plain words, so they count only in capitals with an
                // underscore: text="SHOP_TITLE" is looked up, text="Close" isn't. Both branches
                // name their group id, so one lookup serves either.
                foreach (Match match in Regex.Matches(lines[i], """\b(?:(?:id|TextID)="(?<id>[^"$]+)"|(?:title|message|text|tip)="(?<id>[A-Z][A-Z0-9]*(?:_[A-Z0-9]+)+)")"""))
                {
                    if (!texts.Contains(match.Groups["id"].Value))
                        m_problems.Add($"content/templates/{path}.xml:{i + 1}: {match.Groups["id"].Value} has no text in content/texts/localization.csv");
                }
            }
        }
        Report();
    }

    /// <summary>A text that lacks a value of its English sibling hides something.</summary>
    [Fact]
    public void EveryTextHasAllLanguagesWithTheSamePlaceholders()
    {
        if (File("localization") is not { } file)
            return;
        var header = file.Rows[0];
        // Languages begin at column 2, so a header of five columns gives 2, 3 and 4. Column 2 is
        // also the one that the others are measured by.
        var languages = Enumerable.Range(2, header.Length - 2).ToArray();
        for (var i = 1; i < file.Rows.Count; i++)
        {
            var row = file.Rows[i];
            foreach (var language in languages)
            {
                var where = $"{file.Path}:{file.Lines[i]}: {row[0]} in {header[language]}";
                // A text that is empty in the first language too isn't missing, so it goes on to
                // the comparison of placeholders.
                if (string.IsNullOrEmpty(row[language]) && !string.IsNullOrEmpty(row[2]))
                    m_problems.Add($"{where} has no text");
                else if (Placeholders(row[language]) != Placeholders(row[2]))
                    m_problems.Add($"{where} takes other values than in {header[2]}: {row[language]}");
            }
        }
        Report();

        // Reduces a text to the numbers of its placeholders, once each and sorted, so a
        // translation may reorder or repeat them: "{1} of {0}, {0}" and "{0}/{1}" both give "0 1".
        // A null text counts as one without any.
        static string Placeholders(string? text) =>
            string.Join(' ', Regex.Matches(text ?? "", @"\{(\d+)").Select(match => match.Groups[1].Value).Distinct().Order());
    }

    /// <summary>A file with the line that each of its rows begins on.</summary>
    private sealed record CsvFile(string Path, string Text, List<string?[]> Rows, List<int> Lines)
    {
        public static CsvFile? Read(string name)
        {
            if (Assets.ReadBuiltIn(name) is not { } bytes)
                return null;
            // Serves only the path shown in problems: what isn't among the tables is taken to be a
            // text.
            var folder = Content.FileAt("tables", name + ".csv") == null ? "texts" : "tables";
            var text = System.Text.Encoding.UTF8.GetString(bytes);
            var lines = new List<int>();
            // Parse fills the list while it reads, and the record keeps that same list, so Rows[i]
            // begins on Lines[i].
            return new CsvFile($"content/{folder}/{name}.csv", text, CSV.Parse(text, lines), lines);
        }

        /// <summary>What stands in a column, or in several together.</summary>
        public IEnumerable<(string Value, int Line)> Cells(string columns)
        {
            // A column that isn't in the header gives -1, and the loop below then yields nothing
            // instead of throwing. Names in the lists above must match the headers exactly, or
            // their check has nothing to look at.
            var at = columns.Split(' ').Select(column => Array.IndexOf(Rows[0], column)).ToArray();
            for (var i = 1; at.Min() >= 0 && i < Rows.Count; i++)
            {
                // A row counts when at least one of the columns is filled, so blank cells are
                // neither broken references nor duplicates. Several columns are joined by a space,
                // which makes "7" and "2" into "7 2".
                if (at.Any(column => Rows[i][column] is { Length: > 0 }))
                    yield return (string.Join(' ', at.Select(column => Rows[i][column])), Lines[i]);
            }
        }
    }
}
