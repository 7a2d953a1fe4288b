/*
 * Compares the serializer with protoc, in both directions. Random messages are printed as text and
 * encoded by the tool in one go, as fields of one large message. Fields then cuts the output into
 * single bodies, which must equal what the serializer writes and read back to the same text. The
 * messages are gone through twice in the same order, once to print and once to compare, so both
 * loops must keep the same numbering.
 */
using System.Diagnostics;
using System.Reflection;
using System.Text;

namespace Zorth.Proto.Tests;

/// <summary>Every type against the standard tool, which compiles the same schema files.</summary>
public class ProtocTests
{
    private const int Samples = 4;

    [Fact]
    public async Task EveryTypeHasTheStandardBytes()
    {
        // The fixed seed gives the same messages in each run, so a failure can be repeated.
        var random = new RandomMessages(20261);
        var types = RandomMessages.Types;
        // The arrays and the list are needed: a lazy sequence would make new random messages when
        // it is gone through again for the comparison.
        var messages = types.Select(type => Enumerable.Range(0, Samples).Select(_ => random.Make(type)).ToArray()).ToList();

        // One message that holds them all spares a thousand starts of the tool.
        var schema = new StringBuilder("syntax = \"proto2\";\n");
        foreach (var name in new[] { "Data", "Gacha", "Login", "Proto", "Scenario" })
            schema.Append($"import \"Zorth.{name}.proto\";\n");
        schema.Append("message All {\n");
        var text = new StringBuilder();
        for (var i = 0; i < types.Count; i++)
        {
            // Field numbers begin at 1, since protobuf doesn't allow 0, so type 0 is f1. The dot
            // in front makes the name count from the root.
            schema.Append($"repeated .{types[i].FullName!.Replace('+', '.')} f{i + 1} = {i + 1};\n");
            foreach (var message in messages[i])
                text.Append($"f{i + 1} {{ {TextForm.Print(message)}}}\n");
        }
        schema.Append("}\n");
        var bytes = await Encode(schema.ToString(), text.ToString());

        var reader = new Fields(bytes);
        for (var i = 0; i < types.Count; i++)
        {
            foreach (var message in messages[i])
            {
                // This relies on the tool writing fields by rising number and repeated ones in the
                // order of the text.
                var expected = reader.Field(i + 1);
                Assert.True(expected.AsSpan().SequenceEqual(Serializer.ToBytes(message)), $"{types[i]} writes other bytes: {TextForm.Print(message)}");
                Assert.Equal(TextForm.Print(message), TextForm.Print(Serializer.Parse(types[i], expected)));
            }
        }
        // Bytes left over would mean that the tool wrote more than was compared.
        Assert.True(reader.AtEnd);
    }

    private static async Task<byte[]> Encode(string schema, string text)
    {
        var folder = Directory.CreateTempSubdirectory("protoc");
        try
        {
            await File.WriteAllTextAsync(Path.Combine(folder.FullName, "all.proto"), schema);
            // The path of the tool is stored in the test assembly when it is built. Single fails
            // if it is missing.
            var tool = typeof(ProtocTests).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>().Single(a => a.Key == "protoc").Value!;
            var start = new ProcessStartInfo(tool) { RedirectStandardInput = true, RedirectStandardOutput = true, RedirectStandardError = true };
            foreach (var argument in new[] { "-I" + folder.FullName, "-I" + Path.Combine(AppContext.BaseDirectory, "schema"), "--encode=All", "all.proto" })
                start.ArgumentList.Add(argument);
            using var process = Process.Start(start)!;
            // Both outputs are read while the input is still being written. Otherwise a full pipe
            // would stop the tool, and this side would wait for it forever.
            var errors = process.StandardError.ReadToEndAsync();
            var output = new MemoryStream();
            var copying = process.StandardOutput.BaseStream.CopyToAsync(output);
            await process.StandardInput.WriteAsync(text);
            // Tells the tool that the text is complete. It would otherwise wait for more, and the
            // copying below wouldn't end.
            process.StandardInput.Close();
            await copying;
            await process.WaitForExitAsync();
            Assert.True(process.ExitCode == 0, await errors);
            return output.ToArray();
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

    /// <summary>Takes the tool's output apart without the code under test.</summary>
    private sealed class Fields(byte[] bytes)
    {
        private int m_at;

        public bool AtEnd => m_at == bytes.Length;

        public byte[] Field(int number)
        {
            // The tag is the number and wire type 2, a body with its length in front: field 1
            // gives 10, field 20 gives 162.
            Assert.Equal(number << 3 | 2, Varint());
            var size = Varint();
            m_at += size;
            return bytes[(m_at - size)..m_at];
        }

        /// <summary>
        /// Seven bits a byte, the lowest first, and a set high bit means that more follow: AC 02 is
        /// 44 + 2 * 128 = 300. An int is enough for the tags and sizes here.
        /// </summary>
        private int Varint()
        {
            var value = 0;
            for (var shift = 0; ; shift += 7)
            {
                var next = bytes[m_at++];
                value |= (next & 0x7F) << shift;
                if (next < 0x80)
                    return value;
            }
        }
    }
}
