/*
 * Reads the schema files as plain text and collects each message or enumeration that has no
 * comment directly above it, so that a failure names them all at once.
 */
namespace Zorth.Proto.Tests;

/// <summary>The schema is what newcomers read about the protocol.</summary>
public class SchemaTests
{
    [Fact]
    public void EveryTypeSaysWhatItIsFor()
    {
        var (silent, types) = (new List<string>(), 0);
        foreach (var file in Directory.GetFiles(Path.Combine(AppContext.BaseDirectory, "schema"), "*.proto"))
        {
            var before = "";
            foreach (var line in File.ReadLines(file))
            {
                // Only lines that begin with the word count, so nested types, which are indented,
                // are not looked at.
                if (line.StartsWith("message ", StringComparison.Ordinal) || line.StartsWith("enum ", StringComparison.Ordinal))
                {
                    types++;
                    // A blank line between comment and type counts as no comment, and so does a
                    // type on the first line of a file.
                    if (!before.StartsWith("// ", StringComparison.Ordinal))
                        silent.Add($"{Path.GetFileName(file)}: {line.TrimEnd(' ', '{')}");
                }
                before = line;
            }
        }
        // Without this the test would also pass if no type had been found at all.
        Assert.True(types > 500);
        Assert.Empty(silent);
    }
}
