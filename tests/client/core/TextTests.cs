/*
 * Pins how the engine handles text: boolean expressions, number, date and duration formats, the
 * choice of language, the change of day, log tags, colours and a distance. xUnit builds a new
 * instance for each test case, so the constructor's handler on the static Log.Written fills a list
 * that belongs to that case alone, and Dispose takes the handler off again. Tests that expect
 * complaints compare this list with the exact lines. The number culture and StringUtils.Localize
 * are static too and outlive the instance, so the tests that change them set them again in a
 * finally block.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Tests;

public sealed class TextTests : IDisposable
{
    private readonly List<string> m_log = [];

    public TextTests() => Log.Written += Note;

    public void Dispose() => Log.Written -= Note;

    /// <summary>
    /// The level is dropped, so expected lists compare wording and order only.
    /// </summary>
    private void Note(LogLevel level, string line) => m_log.Add(line);

    /// <summary>
    /// The printed brackets show the grouping: | binds tighter than &amp;, the reverse of C#, so
    /// "a|b&amp;c" becomes (a | b) &amp; c. A chain of &amp; nests to the right.
    /// </summary>
    [Theory]
    [InlineData("a|b&c", "(a | b) & c")]
    [InlineData("a&b|c", "a & (b | c)")]
    [InlineData("a & b & c", "a & (b & c)")]
    [InlineData("~~a", "~(~a)")]
    [InlineData(" ((a)) ", "a")]
    public void ExpressionsPrintAsTheyBind(string text, string printed)
    {
        Assert.Equal(printed, BoolExpr.Parse(text)!.ToString());
        // Parsing the print again must give the same print, so the brackets it adds are enough to
        // keep the grouping.
        Assert.Equal(printed, BoolExpr.Parse(printed)!.ToString());
    }

    /// <summary>
    /// A failed parse gives null, and the narrow reason is logged before the general one. In "a b"
    /// the term a is complete, so only the rest at position 2 is told. Blank text gives null
    /// without a line.
    /// </summary>
    [Theory]
    [InlineData("a &", "expected right side of &-expression at position 3", "could not parse entire string at position 0")]
    [InlineData("a b", "could not parse entire string at position 2")]
    [InlineData("(a", "could not parse entire string at position 0")]
    [InlineData("1a", "expected identifier or expression at position 0", "could not parse entire string at position 0")]
    [InlineData("~", "expected term after ~ at position 1", "could not parse entire string at position 0")]
    [InlineData("  ")]
    public void TextsThatAreNoExpressionAreToldInTheLog(string text, params string[] reasons)
    {
        Assert.Null(BoolExpr.Parse(text));
        Assert.Equal(reasons.Select(r => $"Parse: {r} in \"{text}\""), m_log);
    }

    /// <summary>
    /// Deep nesting must end in null. A parser that recursed without a limit would overflow the
    /// stack, which no test can catch and which ends the whole process.
    /// </summary>
    [Fact]
    public void AnyTextGetsAnAnswer()
    {
        string[] texts = [new('(', 9_000), new('~', 9_999), new('(', 3_000_000), string.Join('&', Enumerable.Repeat("a", 4_000)), string.Join("|(", Enumerable.Repeat("~a", 199))];
        foreach (var text in texts)
            Assert.Null(BoolExpr.Parse(text));
        // The text of 3,000,000 brackets may be quoted in the log once, but not twice.
        Assert.True(m_log.Sum(line => (long)line.Length) < 4_000_000);
        // The limit must leave room for real use: 100 operands still parse, while 4,000 are
        // refused above.
        Assert.NotNull(BoolExpr.Parse(string.Join('&', Enumerable.Repeat("a", 100))));
    }

    [Flags]
    private enum Kind
    {
        A = 1,
        B = 2,
        C = 4,
        /// <summary>
        /// The map must widen this negative int with its sign, so that all 64 bits are set.
        /// </summary>
        All = -1,
    }

    [Fact]
    public void ExpressionsTestFlagsAndNames()
    {
        var map = BoolExpr.MakeFlagMap<Kind>();
        Assert.Equal(ulong.MaxValue, map["All"]);
        // 1 is A and 5 is A with C, so both pass; 3 is A with B, which ~B rules out.
        Assert.Equal([true, true, false], new ulong[] { 1, 5, 3 }.Select(flags => BoolExpr.Eval("A & ~B", flags, map)));
        Assert.True(BoolExpr.Eval("A|C", Kind.C, map));
        Assert.Throws<KeyNotFoundException>(() => BoolExpr.Parse("A & D", map));
        // Parsed without a map, the name A stands for no bit, so even the value 1 gives false.
        Assert.False(BoolExpr.Parse("A")!.Evaluate(1));

        var env = new Dictionary<string, bool> { ["a"] = true };
        // The missing b does no harm here, because a is true and ends the evaluation; with b
        // first, the lookup throws.
        Assert.True(BoolExpr.Eval("a | b", env));
        Assert.Equal("Variable \"b\" not found in environment.", Assert.Throws<KeyNotFoundException>(() => BoolExpr.Eval("b | a", env)).Message);
        Assert.Throws<FormatException>(() => BoolExpr.Eval("a &", env));
    }

    [Fact]
    public void NumbersAndDates()
    {
        // Grouping by thin spaces starts at five digits, and negative numbers stay ungrouped.
        Assert.Equal(["9999", "10\u2009000", "1\u2009234\u2009567", "-1234567"],
            new long[] { 9999, 10000, 1234567, -1234567 }.Select(StringUtils.ToStringWithThousandSeparators));
        Assert.Equal(["IV", "V", "V"], new uint[] { 4, 0, 5 }.Select(StringUtils.ToRomanNumeral));
        Assert.Equal(["Roman numeral not implemented for 0", "Roman numeral not implemented for 5"], m_log);
        Assert.Equal(("-", "0"), (StringUtils.FormatInfamy(null), StringUtils.FormatInfamy(0, true)));
        // 86,400 seconds are one day after the Unix epoch, printed with the day before the month.
        Assert.Equal("02-01-1970 00:00", StringUtils.FormatDateTime(DateUtil.UnixTimeToDateTime(86400)));
    }

    /// <summary>One without a culture writes them as English does.</summary>
    [Theory]
    [InlineData("en", "1.5 50% €4.99")]
    [InlineData("de", "1,5 50\u202f% 4,99 €")]
    [InlineData("fi", "1,5 50\u202f% 4,99 €")]
    [InlineData("no language", "1.5 50% €4.99")]
    public void NumbersFollowTheLanguage(string language, string shown)
    {
        StringUtils.UseNumbersOf(language);
        // 1.57 shows as 1.5, so the helper cuts the number instead of rounding it.
        try { Assert.Equal(shown, $"{StringUtils.FloatToStringOneDecimal(1.57f)} {0.5f.ToString("0%", StringUtils.Culture)} {StringUtils.Euros(4.99m)}"); }
        finally { StringUtils.UseNumbersOf("en"); }
    }

    [Theory]
    [InlineData("de", "en:A de:B", "B")]
    [InlineData("fr", "en:A de:B", "A")]
    [InlineData("fr", "de:B", "none")]
    [InlineData("fr", "en:A en:C", "C")]
    public void TextsOfTheServerComeInThePlayersLanguage(string locale, string given, string shown)
    {
        var texts = Localization.Instance;
        texts.Load("t", _ => $"id,group,{locale}\nX,,x", false);
        texts.SetLocale(locale, false);
        // The player's language wins, then English, then the default. Of two English texts the
        // later one counts, hence C.
        Assert.Equal(shown, Localization.GetLocalisedString(given.Split(' ').Select(t => new Proto.ChatTranslation { locale = t[..2], text = t[3..] }), "none"));
    }

    /// <summary>
    /// 90,061 seconds are 1d 1h 1m 1s and lose the last two units. A timer keeps a zero in second
    /// place, "1h 0m", where plain text drops it.
    /// </summary>
    [Theory]
    [InlineData(3600, false, "1h")]
    [InlineData(3600, true, "1h 0m")]
    [InlineData(90061, false, "1d 1h")]
    [InlineData(59, true, "59s")]
    [InlineData(0, true, "0s")]
    [InlineData(86399, false, "23h 59m")]
    public void DurationsShowTwoUnitsAtMost(int seconds, bool isTimer, string text)
    {
        var before = StringUtils.Localize;
        // Replaces the language table: the letter after DURATION_ becomes the unit, so an id that
        // goes on with H gives "{0}h".
        StringUtils.Localize = id => "{0}" + char.ToLowerInvariant(id["DURATION_".Length]);
        try { Assert.Equal(text, StringUtils.DurationToString(seconds, 20, isTimer)); }
        finally { StringUtils.Localize = before; }
    }

    [Fact]
    public void DaysChangeAtFourInTheMorning()
    {
        using var loop = new HeadlessLoop(); // starts at noon
        var noon = DateUtil.LocalDay();
        // Noon plus 15.99 hours is 03:59:24, still the old day. Another 0.02 hours reach 04:00:36,
        // and the day number rises by one.
        loop.Time.Advance(TimeSpan.FromHours(15.99));
        Assert.Equal(noon, DateUtil.LocalDay());
        loop.Time.Advance(TimeSpan.FromHours(0.02));
        Assert.Equal(noon + 1, DateUtil.LocalDay());
        Assert.Equal(1780372800 + 57636, DateUtil.UnixTime(), 57636d);
    }

    [Fact]
    public void LogLinesCarryTheirTag()
    {
        LogUtil.Log("H", null, LogType.Warning);
        LogUtil.Log("H", "body", LogType.Assert);
        LogUtil.LogMessage("M");
        // Three calls leave two lines: the Assert entry isn't written, and a missing body leaves
        // just the tag and a space.
        Assert.Equal(["[H] ", "[M] "], m_log);
    }

    [Fact]
    public void ColoursAndVectors()
    {
        Assert.Equal(new Colour(1, 128 / 255f, 0), SceneExtensions.FromU32(0xFF8000));
        // Half of 255 is 127.5 and must round up to 80 in hex; alpha comes last.
        Assert.Equal("8000FFFF", new Colour(0.5f, 0, 1).ToHexString());
        // Height is ignored: 3² + 4² = 25, although the points differ by 9 in Y.
        Assert.Equal(25, new Vector3(1, 9, 1).XZDistanceSquared(new(4, 0, 5)));
    }
}
