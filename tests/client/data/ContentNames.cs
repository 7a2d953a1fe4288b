/*
 * Guards the names that code assembles at run time, so that what they point to is neither missing
 * nor deleted as unused. Two tests share one table of patterns. The first fills each pattern with
 * values from tables, enumerations and source text, and looks for the result among texts, table
 * ids, sprites and templates. The second scans the source, turns the strings put together there
 * into the same starred form, and wants each in the table or among the exceptions. A pattern must
 * therefore be spelled, star for star, as the scan yields it.
 */
using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;

namespace Zorth.Client.Tests;

/// <summary>Names that stand nowhere as a whole: code puts them together from what tables, enumerations and numbers give. Who looks for the whole name finds nobody who uses it.</summary>
public sealed partial class ContentNames
{
    private static readonly string[] s_rarities = ["1", "2", "3", "4", "5"];

    /// <summary>How a name stands in the code, with a star for what is filled in, and all that can be filled in; a space parts what several stars take.</summary>
    private static readonly Dictionary<string, Func<IEnumerable<string>>> s_names = new()
    {
        // Pictures and templates.
        ["captain-icons/*"] = () => Cells("badge_levels.Icon"),
        ["lobby/captain_*"] = () => Numbers(0, 7),
        ["flags/*"] = () => ["unknown"],
        ["leagues/league_*"] = () => Cells("league_tiers.LeagueNumber"),
        ["leagues/league_div_*"] = () => Cells("league_tiers.TierNumber"),
        ["borders/border_corner_*"] = () => Cells("league_tiers.LeagueNumber"),
        ["borders/results_border_corner_*"] = () => Cells("league_tiers.LeagueNumber"),
        ["guild/hall*"] = () => Numbers(1, 8),
        ["guild/fort*"] = () => Numbers(1, 8),
        ["guild/boat*"] = () => Numbers(1, 8),
        ["people/boost*"] = () => Cells("guild_quest_boosts.Type").Select(type => Enum.Parse<GuildQuestBoostType.Type>(type).ToString("D")),
        ["fleet-commands/fleet_command_*"] = () => Enum.GetNames<Emote.Action>().Select(action => action.ToLowerInvariant()),
        ["items/item_back_*"] = () => s_rarities,
        ["items/item_border_*"] = () => s_rarities,
        ["items/item_level_bg_*"] = () => s_rarities,
        ["items/item_piece_border_*"] = () => s_rarities,
        ["items/perk_border_*"] = () => s_rarities,
        ["items/item_tier_*"] = () => Cells("items.Evolution"),
        ["ship-and-crew/dots*"] = () => Cells("items.Evolution"),
        ["progress/*"] = () => Literals("client/items/quests", @"=> ""(cut\w+)"""),
        ["ship-icons/*"] = () => Cells("ships.Icon"),
        ["ship-icons-large/*"] = () => Cells("ships.Icon").Concat(Cells("dev_fits.Icon")),
        ["stats/*"] = () => Literals("client", @"""(stat_\w+)"""),
        ["*_big"] = () => Cells("resources.Icon"),
        ["*_offer"] = () => Cells("resources.Icon"),
        ["*_icon"] = () => Cells("maps.FileName", "Type", "ARENA"),
        ["*_Minimap"] = () => Cells("maps.FileName", "Type", "ARENA"),
        ["battle/aiming/*"] = () => Cells("skills.AimingVisualization"),

        // Texts.
        ["FLEET_COMMAND_*"] = () => Enum.GetNames<Emote.Action>().Append("CAPTURE_PROTECT").SelectMany(action => new[] { action, action + "_ME", action + "_TARGET" }),
        ["GAME_MODE_*"] = () => Enum.GetNames<ArenaRulesExtensions.GameMode>().Except(["ERROR"]),
        ["KIND_*"] = () => Cells("slot_types.Type").Except(["COSMETIC"]),
        ["LOCAL_NOTIFICATION_ACTIVATION_D*"] = () => ["3", "7", "14", "21", "30"],
        ["MI_BOX_OPENING_GRADE_*"] = () => Numbers(1, 4),
        ["MI_FLEET_INVITE_REJECTED_REASON_*"] = () => ["OFFLINE", "REJECT", "WITHDRAW"],
        ["MI_QUEST_DIFFICULTY_*"] = () => Numbers(0, 5),
        ["MT_MONTH_*"] = () => Numbers(1, 12),
        ["MT_REASON_*"] = () => Enum.GetNames<ReportUser.Reason>(),
        ["RESOURCE_*"] = () => Cells("resources.ResourceID"),
        ["*_FORMAT"] = () => Cells("items.ValueName"),
        ["*_DELTA_PROGRESS"] = () => Cells("items.ValueName").Append("TEXT_HITPOINTS"),
        ["*_VALUE_ONLY"] = () => Cells("items.ValueName").Append("TEXT_HITPOINTS"),
        ["*_PROGRESS"] = () => Cells("items.ValueName"),
        ["*_TEXT"] = () => Literals("practice/features/events", @"""(EVENT_\w+)""\)[,\]]"),

        // Rows of tables.
        ["GUILD_*_MINLEN"] = () => ["NAME", "TAG", "DESC"],
        ["GUILD_*_MAXLEN"] = () => ["NAME", "TAG", "DESC"],
        ["RAFFLE_*_*"] = () => Numbers(1, 3).SelectMany(level => Enumerable.Range(1, 8).Select(slot => $"{level} {slot}")),
        ["RAFFLE_BONUS_*"] = () => Numbers(1, 4),
        ["STACK_*_10"] = () => Cells("resources.ResourceID").Where(id => id.StartsWith("SHIP_SC_", StringComparison.Ordinal)),
        ["STACK_SC_*_R*_*"] = () => Numbers(2, 5).SelectMany(rarity => new[] { $"EVOLVE {rarity} 5", $"UPGRADE {rarity} 10" }),
        ["WEAPON_*"] = () => Cells("achievements.IDText").Where(id => id.StartsWith("WEAPON_", StringComparison.Ordinal)).Select(id => id[7..]),
        ["catalog_items_*_R*"] = () => ((string[])["red", "yellow", "blue", "green", "teal"]).SelectMany(colour => s_rarities.Select(rarity => $"{colour} {rarity}")),
    };

    /// <summary>What nobody has to write: settings, statistics, and endings of the names above.</summary>
    private static readonly string[] s_others = ["*_ID", "*_TOKEN", "*_TARGET", "abtest_*_cohort", "claimable_achievement_*", "range_*", "TARGETING_WEIGHT_ANGLE*", "TARGETING_WEIGHT_DISTANCE*"];

    /// <summary>
    /// Both ends count: Numbers(0, 7) gives the eight names "0" to "7". The invariant culture keeps
    /// the digits the same on every machine.
    /// </summary>
    private static IEnumerable<string> Numbers(int first, int last) => Enumerable.Range(first, last - first + 1).Select(number => number.ToString(CultureInfo.InvariantCulture));

    /// <summary>
    /// Takes "table.Column" and, if wanted, a second column of the same table with the value it
    /// must have. Empty cells are dropped, as they would leave a pattern with nothing filled in,
    /// and repeated ones are checked once.
    /// </summary>
    private static IEnumerable<string> Cells(string column, string? where = null, string? value = null)
    {
        // "badge_levels.Icon" splits into the table badge_levels and the column Icon. A name
        // without a dot throws at the slice below.
        var dot = column.IndexOf('.');
        var rows = ContentSense.Rows(column[..dot]).Where(row => where == null || row[where] == value);
        return rows.Select(row => row[column[(dot + 1)..]]).Where(cell => cell.Length > 0).Distinct();
    }

    /// <summary>
    /// Reads the sources from the folder src beside the content root, so the tests need the whole
    /// working tree and not just the built program. Generated files under obj are left out.
    /// </summary>
    private static IEnumerable<string> Code(string folder) =>
        Directory.EnumerateFiles(Path.Combine(Content.Root, "..", "src", folder), "*.cs", SearchOption.AllDirectories).Where(path => !path.Contains("/obj/")).Select(File.ReadAllText);

    /// <summary>
    /// Gives what the first group of the pattern catches, without the quotes around it, so a
    /// pattern passed here needs such a group.
    /// </summary>
    private static IEnumerable<string> Literals(string folder, string pattern) =>
        Code(folder).SelectMany(code => Regex.Matches(code, pattern)).Select(match => match.Groups[1].Value).Distinct();

    /// <summary>The names that a file puts together, each with a star for what is filled in.</summary>
    private static IEnumerable<string> Built(string code)
    {
        // A match marks only where an interpolated string begins. One nested in the hole of
        // another is found as a start of its own.
        foreach (Match start in Interpolated().Matches(code))
        {
            var (name, depth) = (new StringBuilder(), 0);
            // A quote ends the string only outside of braces, so that a literal within a hole, as
            // in {x ?? "none"}, doesn't cut the name short.
            for (var i = start.Index + start.Length; i < code.Length && (depth > 0 || code[i] != '"'); i++)
            {
                // Only the outermost brace writes a star, and all up to its partner is skipped,
                // format included: items/item_back_{rarity} becomes items/item_back_*, the key
                // used above.
                if (code[i] == '{' && depth++ == 0)
                    name.Append('*');
                else if (code[i] == '}')
                    depth--;
                else if (depth == 0)
                    name.Append(code[i]);
            }
            yield return name.ToString();
        }
        // Strings joined with a plus get the same form: "KIND_" + type becomes KIND_*, and icon +
        // "_big" becomes *_big. A constant of AssetPaths is replaced by its value first.
        foreach (Match match in Joined().Matches(code))
        {
            yield return match.Groups["folder"] is { Success: true } folder ? s_folders[folder.Value] + "*"
                : match.Groups["start"] is { Success: true } first ? first + "*" : "*" + match.Groups["end"];
        }
    }

    /// <summary>
    /// Reads the constants by reflection, so a new folder is known here at once. Every public field
    /// of AssetPaths has to be a constant string: another kind throws while this class is
    /// initialised, and both tests fail.
    /// </summary>
    private static readonly Dictionary<string, string> s_folders =
        typeof(AssetPaths).GetFields().ToDictionary(field => field.Name, field => (string)field.GetRawConstantValue()!);

    /// <summary>
    /// Finds just the opening, because the end depends on how deep the braces nest, which Built
    /// counts by hand.
    /// </summary>
    [GeneratedRegex("""
        \$"
        """)]
    private static partial Regex Interpolated();

    /// <summary>
    /// Three cases, tried in this order: a folder constant before a plus, a literal before it, a
    /// literal after it. The lookarounds leave out two literals joined to each other, where nothing
    /// is filled in, and keep an interpolated string from being taken for a plain start.
    /// </summary>
    [GeneratedRegex("""
        AssetPaths\.(?<folder>\w+) \+|(?<!\$)"(?<start>[^"\n]*)" \+ (?!")|(?<!") \+ "(?<end>[^"\n]*)"
        """)]
    private static partial Regex Joined();

    /// <summary>Folders, and words in capitals or with a line below: other strings are meant for eyes.</summary>
    [GeneratedRegex(@"^(?:[a-z][a-z-]*/[\w/*-]*|\w+_[\w*]*|\*_\w+)$")]
    private static partial Regex Names();

    [Fact]
    public void EveryNameThatCodePutsTogetherExists()
    {
        // Gathers every id that isn't a file: settings, texts, boxes, bundles, catalogs and
        // achievements. Sprites and templates are looked up one by one further down.
        var known = new HashSet<string>(Cells("config.Key"));
        known.UnionWith(CSV.Parse(Content.ReadText("texts/localization.csv")!).Select(row => row[0]!));
        foreach (var column in (string[])["boxes.IDText", "bundles.BundleID", "client_catalogs.ID", "achievements.IDText"])
            known.UnionWith(Cells(column));
        var problems = new List<string>();
        foreach (var (pattern, values) in s_names)
        {
            var all = values().ToList();
            // A column that has run empty, or a search that no longer matches the source, would
            // otherwise pass without a single name being checked.
            if (all.Count == 0)
                problems.Add($"nothing is filled into {pattern}");
            foreach (var value in all)
            {
                // The stars take the parts from left to right: "EVOLVE 2 5" turns STACK_SC_*_R*_*
                // into STACK_SC_EVOLVE_R2_5. A value with fewer parts than stars throws at
                // Dequeue, so both must be changed together.
                var parts = new Queue<string>(value.Split(' '));
                var name = Regex.Replace(pattern, @"\*", _ => parts.Dequeue());
                // One place is enough, and the set is asked first, so files are touched only for
                // names that are no known id.
                if (!known.Contains(name) && Sprite.Load(name) == null && Content.FileAt("templates", name + ".xml") == null)
                    problems.Add($"{name} is missing: the code puts it together as {pattern}");
            }
        }
        Assert.True(problems.Count == 0, string.Join('\n', problems));
    }

    [Fact]
    public void EveryWayToPutNamesTogetherIsKnownHere()
    {
        // Names without a star are whole and can be found by a plain search. Those that don't look
        // like a folder path or an id are dropped as text for the player.
        var built = ((string[])["client", "rules", "practice"]).SelectMany(Code).SelectMany(Built).Where(name => name.Contains('*') && Names().IsMatch(name));
        // Compares the patterns as plain strings, so a key that covers a name in a wider form
        // doesn't count: GUILD_* would not stand for GUILD_*_MINLEN.
        var unknown = built.Except(s_names.Keys).Except(s_others);
        Assert.True(!unknown.Any(), "Add what can be filled in, so that nobody deletes it as unused:\n" + string.Join('\n', unknown));
    }
}
