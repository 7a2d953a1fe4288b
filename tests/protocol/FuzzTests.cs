/*
 * Damages the bytes of random messages and checks that the parser either reads them or throws a
 * ProtocolException. Each damaged body goes through Outcome twice with different bytes behind it,
 * and both texts must be equal. Outcome also limits the memory that a successful read may take.
 * Without FUZZ_ROUNDS the seed is fixed, so each run sees the same bodies.
 */
using System.Globalization;

namespace Zorth.Proto.Tests;

public class FuzzTests
{
    /// <summary>FUZZ_ROUNDS=1000 ./test looks longer, and at other inputs each time.</summary>
    private static readonly int s_rounds = int.Parse(Environment.GetEnvironmentVariable("FUZZ_ROUNDS") ?? "0", CultureInfo.InvariantCulture);

    [Fact]
    public void BrokenBodiesAreReadOrRefused()
    {
        var seed = s_rounds > 0 ? Random.Shared.Next() : 5;
        var random = new Random(seed);
        var messages = new RandomMessages(seed);
        // At least twelve rounds are made: FUZZ_ROUNDS=3 changes the seed but not the number.
        for (var round = 0; round < Math.Max(s_rounds, 12); round++)
        {
            foreach (var type in RandomMessages.Types)
            {
                var body = Break(Serializer.ToBytes(messages.Make(type)), random);
                // What stands behind a body must not matter.
                Assert.Equal(Outcome(type, body, 0x00), Outcome(type, body, 0xFF));
            }
        }
    }

    /// <summary>The error, or what is written of the message that was read.</summary>
    private static string Outcome(Type type, byte[] body, byte behind)
    {
        // Eight bytes are as many as the longest number of fixed size takes. A read past the end
        // would pick up 00 in one call and FF in the other.
        byte[] memory = [.. body, behind, behind, behind, behind, behind, behind, behind, behind];
        try
        {
            // The count is for this thread alone, so tests that run beside it don't disturb it. A
            // body of 10 bytes may take less than 4000.
            var before = GC.GetAllocatedBytesForCurrentThread();
            var message = Serializer.Parse(type, memory.AsSpan(0, body.Length));
            var allocated = GC.GetAllocatedBytesForCurrentThread() - before;
            // The most that 2 bytes can ask for is an empty record of the largest class.
            Assert.True(allocated < 1000 + 300L * body.Length, $"{type}: {allocated} bytes for {Convert.ToHexString(body)}");
            return Convert.ToHexString(Serializer.ToBytes(message));
        }
        catch (ProtocolException e)
        {
            // The error text is an outcome too, so both calls must fail for the same reason.
            return e.Message;
        }
        catch (Exception e) when (e is not Xunit.Sdk.IAssertionException)
        {
            // Any other exception fails the test and shows the body, so that it can be tried
            // again. Failed assertions pass by the filter and keep their own message.
            Assert.Fail($"{type}: {e.GetType().Name} for {Convert.ToHexString(body)}");
            throw;
        }
    }

    private static byte[] Break(byte[] body, Random random)
    {
        var bytes = body.ToList();
        for (var changes = random.Next(1, 5); changes > 0; changes--)
        {
            // The place may be the very end, where there is no byte to change. Cases 0 and 1 then
            // fall to the default and insert noise, which also covers an empty body.
            var at = random.Next(bytes.Count + 1);
            switch (random.Next(5))
            {
                case 0 when at < bytes.Count:
                    bytes[at] = (byte)random.Next(256);
                    break;
                case 1 when at < bytes.Count:
                    bytes[at] ^= (byte)(1 << random.Next(8));
                    break;
                case 2:
                    bytes.RemoveRange(at, Math.Min(random.Next(1, 20), bytes.Count - at));
                    break;
                case 3:
                    // Repeats up to 29 bytes from the start of the body at another place, so whole
                    // fields can come again or land inside others.
                    bytes.InsertRange(at, bytes.GetRange(0, Math.Min(random.Next(30), bytes.Count)));
                    break;
                default:
                    var noise = new byte[random.Next(1, 12)];
                    random.NextBytes(noise);
                    bytes.InsertRange(at, noise);
                    break;
            }
        }
        return [.. bytes];
    }
}
