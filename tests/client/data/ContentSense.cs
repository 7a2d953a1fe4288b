/*
 * Checks that content tables, texts, maps and the practice server's source agree with one another
 * where each alone could be read without error. Rows turns a table into dictionaries by column
 * name, Number reads a cell, and Rises compares neighbouring levels. The tests join rows by their
 * ids and add a sentence to a shared list for each mismatch, which they assert to be empty only at
 * their end, so one run can tell of many. An id missing from a dictionary throws at once instead.
 * ContentNames reads its tables through Rows too.
 */
using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;
using Zorth.Engine;
using Zorth.Rules.Maps;
using Zorth.Rules.Tables;

namespace Zorth.Client.Tests;

/// <summary>What fits together may still make no sense: a level that takes away, a skill that does nothing, a ship that starts with her stern to the battle.</summary>
public sealed class ContentSense
{
    /// <summary>
    /// xUnit makes a new object for each test, so the list starts empty and no test sees the
    /// problems of another.
    /// </summary>
    private readonly List<string> m_problems = [];

    /// <summary>
    /// The first line names the columns, and the others become dictionaries in the order of the
    /// file, on which Rises relies. The table is parsed anew at each call.
    /// </summary>
    internal static List<Dictionary<string, string>> Rows(string table)
    {
        var lines = CSV.Parse(Content.ReadText($"tables/{table}.csv")!);
        // Zip stops at the shorter line: a row with too few cells lacks its last columns, and
        // asking for them throws. An empty cell reads as "", never as null.
        return [.. lines.Skip(1).Select(line => lines[0].Zip(line).ToDictionary(cell => cell.First!, cell => cell.Second ?? ""))];
    }

    /// <summary>
    /// Null stands for an empty cell or one that holds words, so callers can tell it from a real
    /// zero. The point is the decimal sign whatever the machine's language.
    /// </summary>
    private static double? Number(string cell) => double.TryParse(cell, CultureInfo.InvariantCulture, out var number) ? number : null;

    /// <summary>Within each group the column grows from row to row; a last level needs no price.</summary>
    private void Rises(string table, string? group, params string[] columns)
    {
        // Without a group the whole table is one sequence, under the key "". Rows of one group
        // needn't stand together, as GroupBy keeps their order.
        foreach (var rows in Rows(table).GroupBy(row => group == null ? "" : row[group]))
        {
            foreach (var column in columns)
            {
                // OfType drops the nulls, so a last level without a price is passed over. The line
                // told below therefore counts numbers within the group, not lines of the file.
                var values = rows.Select(row => Number(row[column])).OfType<double>().ToList();
                for (var i = 1; i < values.Count; i++)
                {
                    // Standing still is a problem as well: 10, 20, 20 is reported at 3.
                    if (values[i] <= values[i - 1])
                        m_problems.Add($"{table}.csv: {column} of {rows.Key} goes from {values[i - 1]} to {values[i]} at its line {i + 1}");
                }
            }
        }
    }

    [Fact]
    public void LevelsGiveAndSkillsDo()
    {
        Rises("ship_levels", "ShipID", "Level", "HP", "PowerLevel", "UpgradeCost");
        Rises("level_costs", "CostID", "Level", "Cost1");
        Rises("captain", null, "LevelID", "XPReq", "SCItemLimit", "SCCrewLimit");
        foreach (var item in Rows("items"))
        {
            foreach (var (from, to) in new[] { ("ValueBase", "ValueMax"), ("PowerLevelBase", "PowerLevelMax") })
            {
                // What is counted in less, such as a pause, may fall, but nothing may stay as it was. Officers have no value of their own.
                if (Number(item[from]) is { } first && Number(item[to]) is { } last && last == first && first != 0)
                    m_problems.Add($"items.csv: {item["IDText"]} gains nothing in {to}");
            }
            // The last entry of the path, separated by semicolons, is what the item ends as. An
            // empty path yields "", which fits only an empty promise.
            if (item["ValueGroupMaxItem"] != item["ItemEvoPath"].Split(';')[^1])
                m_problems.Add($"items.csv: {item["IDText"]} promises the value of {item["ValueGroupMaxItem"]}, and ends as {item["ItemEvoPath"].Split(';')[^1]}");
        }
        foreach (var ship in Rows("ships"))
        {
            // A speed of 10 needs a MaxSpeed of 10.5. Rounding to four places takes away the noise
            // of the division, without which the exact comparison could fail.
            if (Math.Round(Number(ship["MaxSpeed"])!.Value / Number(ship["Speed"])!.Value, 4) != 1.05)
                m_problems.Add($"ships.csv: the texts of boiler and engineer say that every ship can gain 5% speed, and {ship["IDText"]} can't");
        }
        foreach (var same in Rows("badge_levels").GroupBy(row => row["Icon"]).Where(same => same.Count() > 1))
            m_problems.Add($"badge_levels.csv: who rises through {string.Join(", ", same.Select(row => row["BadgeLevel"]))} always sees {same.Key}");
        var effects = Rows("effects").Select(row => row["EffectID"]).ToList();
        foreach (var skill in Rows("skills"))
        {
            // The dot belongs to the comparison: the skill X is served by an effect X.1, but not
            // by XY.1.
            if (!effects.Exists(effect => effect.StartsWith(skill["ID"] + ".", StringComparison.Ordinal)))
                m_problems.Add($"skills.csv: {skill["ID"]} has no effect");
        }
        // Only the message is cut to a hundred lines; the test fails on the first problem.
        Assert.True(m_problems.Count == 0, string.Join('\n', m_problems.Take(100)));
    }

    [Fact]
    public void EffectsLookAndSoundLikeWhatTheyDo()
    {
        var buffs = Rows("effect_perks").ToDictionary(row => row["IDText"]);
        // The buff is looked up only for rows that show the screen, so effects without a buff
        // don't throw here.
        foreach (var effect in Rows("effects").Where(row => row["Visual"] == "effects/battle/Screen" && buffs[row["BuffPerk"]]["BuffType"] != "SHIELD"))
            m_problems.Add($"effects.csv: {effect["EffectID"]} shows a screen where none is");
        // Whoever gets one of these hears a net.
        foreach (var buff in buffs.Values.Where(row => row["BuffType"] == "SPEED_DOWN" && row["Scope"] != "ENEMY"))
            m_problems.Add($"effect_perks.csv: {buff["IDText"]} sounds like an enemy's net");
        Assert.True(m_problems.Count == 0, string.Join('\n', m_problems));
    }

    [Fact]
    public void WhatIsBoughtForMoneyBringsWhatItShows()
    {
        var (products, bundles) = (Rows("iaps").ToDictionary(row => row["ID"]), Rows("bundles").ToDictionary(row => row["BundleID"]));
        foreach (var offer in Rows("offer_bundles"))
        {
            // The poster and the product each name a bundle, and the two must be the same. An
            // offer for an unknown product throws at the lookup.
            if (products[offer["IAPID"]] is { } product && product["BundleID"] != offer["ItemBundleID"])
                m_problems.Add($"offer_bundles.csv: the poster of {offer["Name"]} shows {offer["ItemBundleID"]}, and its product {offer["IAPID"]} brings {product["BundleID"]}");
        }
        // Packs compete only with those that bring the same first resource and have the same sale
        // flag, so a cheap sale doesn't make the regular packs look poor.
        foreach (var packs in products.Values.Where(row => row["Type"] == "BUNDLE").GroupBy(row => (bundles[row["BundleID"]]["Resource1"], row["IsIAPSaleProduct"])))
        {
            var most = 0.0;
            // From cheap to dear, each pack must bring more than the one just before it. Starting
            // from 0, even the cheapest must bring something.
            foreach (var pack in packs.OrderBy(row => Number(row["ReferencePrice"])))
            {
                var bundle = bundles[pack["BundleID"]];
                // The id has to tell the content: PEARLS_500 becomes HC_500, which matches a
                // bundle of 500 HC.
                var (name, amount) = (pack["BundleID"].Replace("PEARLS", "HC").Replace("PIECES", "SHIP_SC"), Number(bundle["Amount1"])!.Value);
                if (name != $"{bundle["Resource1"]}_{amount}")
                    m_problems.Add($"bundles.csv: {pack["BundleID"]} brings {amount} {bundle["Resource1"]}");
                if (amount <= most)
                    m_problems.Add($"iaps.csv: {pack["ID"]} costs more than another pack and brings no more than {amount} {bundle["Resource1"]}");
                most = amount;
            }
        }
        Assert.True(m_problems.Count == 0, string.Join('\n', m_problems));
    }

    /// <summary>Rows alone could never be done: the practice server must tell of the action that they count. And the player must read what counts.</summary>
    [Fact]
    public void WhatIsAskedForIsCounted()
    {
        var server = string.Concat(Directory.EnumerateFiles(Path.Combine(Content.Root, "..", "src", "practice"), "*.cs", SearchOption.AllDirectories).Select(File.ReadAllText));
        // Finds triggers by the text of the call, so a report counts only if it names its trigger
        // right there as the first argument. One passed in a variable isn't seen.
        var told = Regex.Matches(server, @"(?:Report|PlayerAction)\((?:QuestTrigger\.)?Trigger\.(\w+)").Select(match => match.Groups[1].Value).ToHashSet();
        // What the player has, such as a level, isn't reported: quests look it up.
        var totals = Regex.Match(server, @"uint\? TotalOf\(.*?\};", RegexOptions.Singleline).Value;
        // The lazy match above ends at the first "};" after TotalOf. If that method is renamed or
        // shaped differently, nothing is added, and quests that wait for such totals are reported.
        told.UnionWith(Regex.Matches(totals, @"Trigger\.(\w+)").Select(match => match.Groups[1].Value));
        var skills = Rows("skills").SelectMany(row => row["Group"].Split(';')).ToHashSet();
        // The values that exist for each condition. A condition without an entry here isn't
        // checked.
        var names = new Dictionary<string, HashSet<string>>
        {
            ["GROUP"] = skills,
            ["SHIP_GROUP"] = [.. Rows("ships").SelectMany(row => row["Group"].Split(';'))],
            ["RESOURCE"] = [.. Rows("resources").Select(row => row["ResourceID"])],
        };
        var texts = CSV.Parse(Content.ReadText("texts/localization.csv")!).ToDictionary(line => line[0]!, line => line[2]!);
        foreach (var aim in Rows("quest_objectives"))
        {
            // If only some of the actions count, or count more, the text says which. A category of quests is told by the page that shows the quest.
            var (counted, name) = (aim["Condition"] is "" or "QUEST_CATEGORY" ? aim["BonusConditionValue"] : aim["ConditionValue"], aim["ConditionName"]);
            // The text must hold {1} exactly when something narrows the count, and the name filled
            // in must end with that very value. With nothing to narrow it, both the placeholder
            // and the name have to be absent.
            if (texts[aim["Description"]].Contains("{1}") != (counted != "") || (counted == "" ? name != "" : !name.EndsWith(counted, StringComparison.Ordinal)))
                m_problems.Add($"quest_objectives.csv: {aim["TextID"]} counts \"{counted}\", but {aim["Description"]} tells of \"{name}\": {texts[aim["Description"]]}");
            if (!told.Contains(aim["Trigger"]))
                m_problems.Add($"quest_objectives.csv: {aim["TextID"]} waits for {aim["Trigger"]}, of which no feature tells; there are {string.Join(", ", told.Order())}");
            if (names.TryGetValue(aim["Condition"], out var known) && !known.Contains(aim["ConditionValue"]))
                m_problems.Add($"quest_objectives.csv: {aim["TextID"]} waits for the {aim["Condition"]} \"{aim["ConditionValue"]}\"; there are {string.Join(", ", known.Order())}");
        }
        // Levels of one achievement share their IDText, so each is looked for once. Rows with a
        // Highlight and the best infamy are left out.
        foreach (var id in Rows("achievements").Where(row => row["Highlight"] == "" && row["ID"] != $"{AchievementRow.BestInfamy}").Select(row => row["IDText"]).Distinct())
        {
            // The id must stand in quotes in the server's source. Ids of weapons may instead be
            // WEAPON_ and a skill group, as the server can put those together; 7 is the length of
            // that prefix.
            if (!server.Contains($"\"{id}\"") && !(id.StartsWith("WEAPON_", StringComparison.Ordinal) && skills.Contains(id[7..])))
                m_problems.Add($"achievements.csv: nothing in src/practice counts {id}");
        }
        Assert.True(m_problems.Count == 0, string.Join('\n', m_problems));
    }

    /// <summary>Who looks for a material is sent to the boxes that hold it, and to no other. What the shop and battles bring isn't in the tables.</summary>
    [Fact]
    public void MaterialsAreFoundWhereTheirPageSays()
    {
        // A lookup gives an empty sequence for a box without lines, where the dictionary of
        // bundles below throws for an unknown id.
        var contents = Rows("box_ui_descriptions").ToLookup(row => row["IDText"]);
        var bundles = Rows("bundles").ToDictionary(row => row["BundleID"]);
        // Pairs of place and resource, as a set: a material that several lines of a box hold
        // counts once for that place.
        var brought = new HashSet<(string Place, string Resource)>();
        void Bring(string place, params IEnumerable<string> resources) => brought.UnionWith(resources.Where(resource => resource != "").Select(resource => (place, resource)));
        // The pattern with var matches anything and serves only to name the row, so that its three
        // resources can be listed.
        IEnumerable<string> In(string bundle) => bundles[bundle] is var row ? [row["Resource1"], row["Resource2"], row["Resource3"]] : [];
        foreach (var box in Rows("gacha_box_ui_descriptions").Select(row => row["BoxID"]))
        {
            // Turns the prefix into an ending, as AvailableFrom writes it: BOX_X becomes X_BOX.
            var place = box["BOX_".Length..] + "_BOX";
            Bring(place, contents[box].Where(line => line["Grant"] == "").Select(line => line["Icon"]));
            // Such a line names no single resource, so it stands for every one that belongs to a
            // ship.
            if (contents[box].Any(line => line["Grant"] == "SHIP_PIECE"))
                Bring(place, Rows("resources").Where(row => row["ShipID"] != "").Select(row => row["ResourceID"]));
        }
        Bring("SCRAP", contents.Where(lines => lines.Key.StartsWith("SCRAP_", StringComparison.Ordinal)).SelectMany(lines => lines).Select(line => line["Icon"]));
        Bring("RAFFLE", bundles.Keys.Where(id => id.StartsWith("RAFFLE_", StringComparison.Ordinal)).SelectMany(In).Concat(Rows("raffle_boards").Select(row => row["GiveCurrency"])));
        // Rewards of guild quests are left out here because GUILD_QUESTS is taken off the other
        // side of the comparison too.
        Bring("QUESTS", Rows("quests").Where(row => row["Category"] != "GUILD_QUEST").Select(row => row["RewardResource"]));
        Bring("ACHIEVEMENTS", Rows("achievements").SelectMany(row => In(row["Reward"])));
        foreach (var resource in Rows("resources"))
        {
            // Both lists are sorted, so the order in the cell doesn't matter. A place that is
            // missing, one too many or written twice makes them differ.
            var told = resource["AvailableFrom"].Split(';').Where(place => place is not ("" or "BATTLE" or "SHOP" or "GUILD_QUESTS")).Order().ToList();
            var found = brought.Where(pair => pair.Resource == resource["ResourceID"]).Select(pair => pair.Place).Order().ToList();
            if (!told.SequenceEqual(found))
                m_problems.Add($"resources.csv: {resource["ResourceID"]} is AvailableFrom {string.Join(';', told)}; the tables have it in {string.Join(';', found)}");
        }
        Assert.True(m_problems.Count == 0, string.Join('\n', m_problems));
    }

    [Fact]
    public void EveryMapCanBeEntered()
    {
        foreach (var map in Rows("maps"))
        {
            foreach (var path in new[] { $"templates/scenes/{map["FileName"]}.xml", $"maps/{map["FileName"]}.txt" })
            {
                if (Content.FileAt("", path) == null)
                    m_problems.Add($"maps.csv: {map["FileName"]} lacks content/{path}");
            }
            // A hub needs its scene and map file, but no pictures.
            foreach (var picture in map["Type"] == "HUB" ? [] : new[] { map["FileName"] + "_icon", map["FileName"] + "_Minimap" })
            {
                if (Sprite.Load(picture) == null)
                    m_problems.Add($"maps.csv: {map["FileName"]} lacks content/sprites/{picture}.xml");
            }
        }
        Assert.True(m_problems.Count == 0, string.Join('\n', m_problems));
    }

    [Fact]
    public void ShipsStartWithTheirBowsToTheBattle()
    {
        foreach (var map in Rows("maps").Where(row => row["Type"] == "ARENA"))
        {
            foreach (var start in MapFiles.Load(map["FileName"])!.Starts.OfType<MapStart>())
            {
                // Heading 0 looks along positive Y and 90 along positive X, hence the sine comes
                // first.
                var (sin, cos) = MathF.SinCos(start.Heading * MathF.PI / 180);
                // The middle is the origin, so the way there is the negated place. A product of
                // 0.5 allows 60° to either side: from (0, -100) heading 0 gives 1 and passes,
                // heading 90 gives 0 and is reported.
                if (Vector2.Dot(new Vector2(sin, cos), Vector2.Normalize(-start.Place)) < 0.5f)
                    m_problems.Add($"maps/{map["FileName"]}.txt: from {start.Place} a ship looks to {start.Heading}°, away from the middle");
            }
        }
        Assert.True(m_problems.Count == 0, string.Join('\n', m_problems));
    }
}
