/*
 * Checks the way from CSV text to rows, from cells to typed members, and from whole tables to the
 * lookups built on them. Faults in a table's text are logged and not thrown, so the class listens
 * to the static Log.Written from constructor to Dispose and gathers the errors in m_errors for the
 * assertions. Tests of the static tables pass short texts through Load, which replaces what
 * StaticData held before.
 */
using System.Numerics;
using Zorth.Client.Platform;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Tests;

public sealed class TableTests : IDisposable
{
    private readonly List<string> m_errors = [];

    public TableTests() => Log.Written += Heard;

    public void Dispose() => Log.Written -= Heard;

    /// <summary>
    /// Messages of other levels are left out, or they would upset the assertions that expect a
    /// single entry.
    /// </summary>
    private void Heard(LogLevel level, string text)
    {
        if (level == LogLevel.Error)
            m_errors.Add(text);
    }

    /// <summary>Rows are parted by "|" and cells by "/"; "~" is a cell that the line did not supply.</summary>
    [Theory]
    [InlineData("A,B\n1,2\n", "A/B|1/2", 0)]
    [InlineData("A,B\r\n1,2", "A/B|1/2", 0)]
    [InlineData("A,B\n , \n,\n1,2\n", "A/B|1/2", 0)]
    [InlineData("A,B\n  x  ,y\u00a0\n", "A/B|  x/y", 0)]
    [InlineData("A,B\n\"say \"\"hi\"\"\",\"a,b\nc\"\n", "A/B|say \"hi\"/a,b\nc", 0)]
    [InlineData("A,B\n\"in  \",dropped\"kept\"\n", "A/B|in/kept", 0)]
    [InlineData("A,B\n1,2,3\n4,5,6", "A/B|1/2|4/5", 2)]
    [InlineData("A,B\n1\n", "A/B|1/~", 0)]
    [InlineData("A,B,C", "A/B/C", 0)]
    [InlineData("A,B\n1,\"end\"", "A/B|1/end", 0)]
    public void TheTextDialect(string text, string expected, int errors)
    {
        // Blanks at the end of a cell go, a no-break space and those inside quotes included, while
        // blanks at its start stay. Text before an opening quote is dropped, and a doubled quote
        // stands for one. Rows with nothing but blank cells vanish. A short row is filled with
        // null, which is shown as "~" to tell it from an empty cell.
        Assert.Equal(expected, string.Join('|', CSV.Parse(text).Select(row => string.Join('/', row.Select(cell => cell ?? "~")))));
        // Each row that is too long is cut to the header's width and reported once, so two such
        // rows give two errors.
        Assert.Equal(errors, m_errors.Count(error => error.EndsWith("has more entries than columns", StringComparison.Ordinal)));
    }

    [Fact]
    public void ARowKnowsTheLineItBeginsOn()
    {
        var lines = new List<int>();
        CSV.Parse("A,B\r\n\r\n\"1\n1\",2\r\n3,4\r\n", lines);
        Assert.Equal([1, 3, 5], lines);
    }

    [Fact]
    public void CellsBecomeValues()
    {
        // Of the four lines below the header the one with only commas is dropped, which leaves
        // three rows. No member belongs to the column Nobody, and the rows are made all the same.
        var table = new DataTable<Sample>(
            "Whole,Signs,Number,Choice,Choices,Texts,Point,Yes,Shade,Letter,Nobody\n"
            + "-7,9,\"(1,234.5)\",ONE,TWO;;?,a;;b,1.5;2,-1,80FF8000,x,!\n"
            + ",,,,,,,,,,\n"
            + "?,-1,?,?,?;ONE,,,1,zz,xy,\n"
            + "5\n");
        Assert.Equal(3, table.Count);
        var row = table[0];
        // Parentheses make a number negative and the comma parts thousands, so "(1,234.5)" is
        // -1234.5.
        Assert.Equal((-7, 9u, -1234.5f, Choice.ONE, true, 'x'), (row.Whole, row.Signs, row.Number, row.Choice, row.Yes, row.Letter));
        // Within a list an empty entry becomes UNSPECIFIED and an unknown name FALLBACK; neither
        // is left out.
        Assert.Equal([Choice.TWO, Choice.UNSPECIFIED, Choice.FALLBACK], row.Choices);
        Assert.Equal(["a", "", "b"], row.Texts);
        Assert.Equal(new Vector2(1.5f, 2), row.Point);
        // The last six hex digits, FF 80 00, are the 255, 128 and 0 of the colour.
        Assert.Equal(Colour.FromBytes(255, 128, 0), row.Shade);

        // What can't be read keeps the value that the row was made with, and is told with its place.
        row = table[1];
        Assert.Equal((3, null, 0f, Choice.FALLBACK, false, null), (row.Whole, row.Signs, row.Number, row.Choice, row.Yes, row.Shade));
        // The message counts the rows that were kept, from 1: table[1] is row 2, although it
        // stands on the fourth line of the text.
        Assert.Contains("Parsing Sample column \"Whole\" failed on row 2 because \"?\" can not be parsed as \"Int32\"", m_errors);
        Assert.Contains("Parsing Sample column \"Yes\" failed on row 2 because \"1\" can not be parsed as \"Boolean\"", m_errors);

        // This line ends after its first cell. A missing Choice becomes UNSPECIFIED, whereas the
        // unreadable one above became FALLBACK.
        row = table[2];
        Assert.Equal((5, null, Choice.UNSPECIFIED), (row.Whole, row.Signs, row.Choice));
        // Rows without texts share one list, so adding to the list of one row would change the
        // other as well.
        Assert.Same(table[1].Texts, row.Texts);
    }

    [Fact]
    public void AnUnknownOrEmptyNameWithoutAMemberForIt()
    {
        // NOWHERE causes no error, since this enum has a member for unknown names; only the empty
        // cell of row 2 has none. The ship level's currency is the opposite case, an unknown name
        // with no Fallback to take it.
        new DataTable<MapRow>("ID,Type\n1,NOWHERE\n2,\n");
        Assert.Equal("Parsing MapRow column \"Type\" failed on row 2 because \"\" can not be parsed as \"Type\" and UNSPECIFIED was not defined", Assert.Single(m_errors));
        m_errors.Clear();
        new DataTable<ShipLevelRow>("UpgradeCurrency\nGOLD\n");
        Assert.EndsWith(" and Fallback was not defined", Assert.Single(m_errors));
    }

    /// <summary>
    /// A name that is not among the given files answers null, so a test lists only the tables it
    /// needs.
    /// </summary>
    private static void Load(params (string Name, string Text)[] files) => StaticData.Load(name =>
    {
        foreach (var file in files)
        {
            if (file.Name == name)
                return file.Text;
        }
        return null;
    });

    [Fact]
    public void ItemsOfAllKindsShareTheirIds()
    {
        Load(
            ("items", "ID,IDText,BuyCurrency\n7,GUN,HC\n8,SHARED,HC\n"),
            ("ships", "ID,IDText,BuyCurrency\n7,SLOOP,HC\n"),
            ("item_pieces", "ID,IDText,BuyCurrency,CombineCurrency2,CombinePrice2\n1,PIECE,HC,HC,5\n"),
            ("ship_skins", "ID,IDText,BuyCurrency,BuyPrice,Type\n1,SHARED,HC,30,BOX\n"));
        // Ships are found at their own ID plus 100000, so ship 7 is 100007 and doesn't collide
        // with item 7. Asking for a ship under 7 meets the gun and gives null.
        Assert.Equal("SLOOP", BaseItemRow.GetRow<ShipRow>(100007)?.IDText);
        Assert.Equal(BaseItemRow.ItemCategory.Ship, BaseItemRow.GetType(100007));
        // The name SHARED belongs to an item and to a skin, and the skin answers.
        Assert.Equal(BaseItemRow.ItemCategory.Skin, BaseItemRow.GetType("SHARED"));
        Assert.Null(BaseItemRow.GetRow<ShipRow>(7));
        Assert.Throws<KeyNotFoundException>(() => BaseItemRow.GetType(9));
        // Only the second pair of combine columns is filled, and the list holds just that price,
        // with no gap for the first.
        Assert.Equal([new Price(ResourceType.Type.HC, 5)], StaticData.ItemPieces[0].Prices);
        var skin = BaseItemRow.GetRow<ShipSkinsRow>("SHARED")!;
        // The text gives BOX as the type, but a skin's row answers SHIP_SKIN.
        Assert.Equal((ItemType.Type.SHIP_SKIN, new Price(ResourceType.Type.HC, 30)), (skin.Type, skin.SkinPrice));

        ItemBoxRow.UpdateDynamicRows(StaticData.ItemBoxes, [new ItemBoxRow { ID = 500001, IDText = "BOX" }]);
        // The same ID again replaces the row, both in the table and in the lookup by ID, instead
        // of adding a second one.
        ItemBoxRow.UpdateDynamicRows(StaticData.ItemBoxes, [new ItemBoxRow { ID = 500001, IDText = "BOX", Name = "new" }]);
        Assert.Equal("new", Assert.Single(StaticData.ItemBoxes).Name);
        Assert.Equal("new", BaseItemRow.GetRow<ItemBoxRow>(500001)?.Name);
    }

    /// <summary>The practice server reads the tables while the game loads them anew.</summary>
    [Fact]
    public void WhileTablesAreLoadedTheOldOnesAnswer()
    {
        Load(("items", "ID,IDText\n1,GUN\n"), ("ship_levels", "ShipID,Level\nS,1\n"));
        var meanwhile = new List<string?>();
        StaticData.Load(name =>
        {
            // The loader is called in the middle of StaticData.Load. At each request, also after
            // the new items were handed over, the old gun and the old ship level must still be
            // found; the new ones show only once Load has returned.
            meanwhile.Add(BaseItemRow.GetRow<ItemRow>("GUN")?.IDText);
            Assert.Single(ShipLevelRow.GetLevelsForShip("S"));
            return name == "items" ? "ID,IDText\n2,GUN\n" : null;
        });
        Assert.DoesNotContain(null, meanwhile);
        Assert.Equal(2u, BaseItemRow.GetRow<ItemRow>("GUN")?.ID);
    }

    [Fact]
    public void TablesBuildTheirLookups()
    {
        Load(
            ("xp_curve", "CurveID,Values\nA,5;10;20;30\nB,7\n"),
            ("effects", "EffectID\nA\nB\nC\n"),
            ("crew_perks", "ID,IDText,Attribute,AttributeOperation,AttributeValue,ShowValueAsPercentage\n"
                + "1,ADD,REFLECTION,ADDITIVE,0.15,\n2,MUL,REFLECTION,MULTIPLICATIVE,0.15,\n3,PCT,SPEED,ADDITIVE,2,TRUE\n"),
            ("level_costs", "CostID,Level,Currency1,Cost1,Currency3,Cost3\nGUN,3,HC,1,SC_ITEM,2\n"),
            ("store_items", "ItemID,Order\nA,2\nB,1\n"),
            ("ship_levels", "ShipID,Level\nS,3\nS,1\nS,2\n"),
            ("ship_slot_points", "ShipID,Type,Points\nS,ATTACK,5\n"),
            ("league_rewards", "RewardBundle,SeasonID\nALWAYS,\nTHIRD,3\n"),
            ("name_characters", "Character,UniqueCharacter\nA,a\na,a\n"),
            ("meta_quests", "MetaQuestID,SubQuestIndex\n7,0\n7,3\n7,1\n"));
        // The first value counts as 0 and the rest are summed up: 10, 10 + 20 = 30, 30 + 30 = 60.
        // A curve with a single value is therefore just 0.
        Assert.Equal([0, 10, 30, 60], StaticData.XPCurves[0].Values);
        Assert.Equal([0], StaticData.XPCurves[1].Values);
        // Effects are numbered from 0 by their place in the table, so 2 is the third row.
        Assert.Equal("C", EffectRow.Get(2).EffectID);
        // The additive share 0.15 is shown as 15 with the plain format. The multiplicative one and
        // the one marked in the table keep their value and take the percentage format. Rounding
        // removes the float error.
        Assert.Equal([15, 0.15f, 2], StaticData.CrewPerks.Select(perk => MathF.Round(perk.GetDisplayValue(), 3)));
        Assert.Equal(["CREW_PERK_ATTRIBUTE", "CREW_PERK_ATTRIBUTE_PERCENTAGE", "CREW_PERK_ATTRIBUTE_PERCENTAGE"], StaticData.CrewPerks.Select(perk => perk.GetDisplayFormat()));
        Assert.Equal([new Price(ResourceType.Type.HC, 1), new Price(ResourceType.Type.SC_ITEM, 2)], LevelCostRow.GetLevelCost("GUN", 3)!.Prices);
        // The table knows only level 3; levels below and above it give null and do not throw.
        Assert.All([0, 4, 10], level => Assert.Null(LevelCostRow.GetLevelCost("GUN", level)));
        // The list is sorted by Order, but ID remains the place in the text: A was first and keeps
        // 0.
        Assert.Equal([("B", 1), ("A", 0)], StaticData.StoreItems.Select(item => (item.ItemID, item.ID)));
        Assert.Equal([1u, 2, 3], ShipLevelRow.GetLevelsForShip("S").Select(level => level.Level));
        Assert.Equal((5, 0), (ShipSlotPointsRow.GetSlotPointsForShip("S", "ATTACK"), ShipSlotPointsRow.GetSlotPointsForShip("S", "HEAL")));
        // A reward without a season serves the seasons that have none of their own, so season 3
        // gets THIRD and season 4 gets ALWAYS.
        Assert.Equal(["THIRD", "ALWAYS"], [LeagueRewardRow.GetRewards(3)[0].RewardBundle, LeagueRewardRow.GetRewards(4)[0].RewardBundle]);
        Assert.Equal(('a', true, false), (NameCharactersRow.ToUnique('A'), NameCharactersRow.IsAllowed(' '), NameCharactersRow.IsAllowed('b')));
        Assert.Equal(3u, MetaQuestRow.QuestLengths[7]);
    }

    [Fact]
    public void TheConfigurationAnswersFromTheFirstRowOfAKey()
    {
        Load(
            ("config", "Key,FloatVal,U32Val,StringVal\nTWICE,,1,\nTWICE,,2,\nBIG,,4294967295,\nFLOAT,1,,\nPREF_DEFAULT/controls.copilot,1,1,\nPREF_DEFAULT/audio.music_volume,0.5,,\n"),
            ("captain", "LevelID,Unlocks,ClientUnlocks\n1,,\n5,GUILDS;SKINS,EVENTS\n"));
        // The largest unsigned value wraps to -1 when it is read as an int, and still counts as
        // true.
        Assert.Equal((1u, -1, true), (StaticData.GetConfigUInt("TWICE"), StaticData.GetConfigInt("BIG"), StaticData.GetConfigBool("BIG")));
        Assert.False(StaticData.GetConfigBoolOrDefault("FLOAT", false));
        // The default is only for a missing key. BIG exists without a text, so it answers null.
        Assert.Equal((null, "x"), (StaticData.GetConfigStringOrDefault("BIG", "x"), StaticData.GetConfigStringOrDefault("NONE", "x")));
        Assert.Equal("No element found for GetConfigInt(NONE)", Assert.Throws<FindSingleException>(() => StaticData.GetConfigInt("NONE")).Message);
        // A key that exists but lacks the number fails in another way than a missing key, whose
        // message names the method and the key.
        Assert.ThrowsAny<InvalidOperationException>(() => StaticData.GetConfigUInt("FLOAT"));

        Assert.Equal((false, true), (StaticData.IsUnlocked(Unlock.Bit.GUILDS, 4), StaticData.IsUnlocked(Unlock.Bit.GUILDS, 5)));
        // TALENTS stands in no captain row and so counts as unlocked from the start.
        Assert.Equal((true, 5), (StaticData.IsUnlocked(Unlock.Bit.TALENTS, 0), StaticData.GetUnlockLevel(CaptainRow.ClientUnlock.EVENTS)));

        Preferences.Open(null);
        // Rows whose key begins with PREF_DEFAULT/ supply defaults under the rest of the key. A
        // stored preference goes before them, as the change of controls.copilot shows.
        ZorthOptions.LoadDefaults(StaticData.Config);
        Assert.Equal((true, 0.5f), (ZorthOptions.GetBool("controls.copilot"), ZorthOptions.GetFloat("audio.music_volume")));
        ZorthPrefs.SetBool("controls.copilot", false);
        Assert.False(ZorthOptions.GetBool("controls.copilot"));
        ZorthOptions.SetBool("controls.copilot", false);
        ZorthOptions.SetFloat("audio.music_volume", 1);
    }
}
