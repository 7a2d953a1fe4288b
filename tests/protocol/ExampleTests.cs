namespace Zorth.Proto.Tests;

/// <summary>
/// Known bodies: "type | content | bytes". "&lt;" marks bytes that are only read, never written,
/// and "~" bytes that stand among others, since required numbers are always written.
/// </summary>
public class ExampleTests
{
    public static IEnumerable<TheoryDataRow<string>> Examples() =>
        File.ReadLines(Path.Combine(AppContext.BaseDirectory, "examples.txt")).Select(line => new TheoryDataRow<string>(line));

    [Theory]
    [MemberData(nameof(Examples))]
    public void KnownBytes(string example)
    {
        var parts = example.Split('|', StringSplitOptions.TrimEntries);
        var type = FindType("Zorth." + parts[0]);
        var mark = parts[2].FirstOrDefault();
        var bytes = Convert.FromHexString(parts[2].TrimStart('<', '~').Replace(" ", "", StringComparison.Ordinal));
        if (type.IsEnum)
        {
            var value = Enum.Parse(type, parts[1]);
            Assert.Equal(value, Serializer.Parse(type, bytes));
            Assert.Equal(bytes, Serializer.ToBytes(value));
            return;
        }
        var expected = TextForm.Parse(type, parts[1]);
        if (mark == '~')
        {
            Assert.True(Serializer.ToBytes(expected).AsSpan().IndexOf(bytes) >= 0);
            return;
        }
        Assert.Equal(TextForm.Print(expected), TextForm.Print(Serializer.Parse(type, bytes)));
        if (mark != '<')
            Assert.Equal(bytes, Serializer.ToBytes(expected));
    }

    public static IEnumerable<TheoryDataRow<string>> Evening() =>
        File.ReadLines(Path.Combine(AppContext.BaseDirectory, "evening.txt")).Select(line => new TheoryDataRow<string>(line));

    /// <summary>
    /// What a client says and hears on its first evening, each with its opcode. Both ends are made from one schema,
    /// so a number that changed there would part them from every other server and go unnoticed here.
    /// </summary>
    [Theory]
    [MemberData(nameof(Evening))]
    public void KnownMessages(string example)
    {
        var parts = example.Split(' ', 2);
        Assert.Equal(int.Parse(parts[0], System.Globalization.CultureInfo.InvariantCulture), Opcodes.Of(FindType("Zorth." + parts[1].Split(' ')[0])));
        KnownBytes(parts[1]);
    }

    private static Type FindType(string name)
    {
        var parts = name.Split('.');
        return typeof(Serializer).Assembly.GetType(string.Join('.', parts[..3]) + string.Concat(parts[3..].Select(p => "+" + p)), throwOnError: true)!;
    }
}
