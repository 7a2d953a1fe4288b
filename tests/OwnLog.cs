using Xunit.Sdk;
using Xunit.v3;
using Zorth.Engine;

[assembly: TestPipelineStartup(typeof(Zorth.Tests.OwnLog))]

namespace Zorth.Tests;

/// <summary>
/// What a test logs belongs to its own output, which is printed only if it fails: many tests make things go wrong on purpose, and what they
/// log would hide the failure of another.
/// </summary>
internal sealed class OwnLog : ITestPipelineStartup
{
    private const int MostLines = 30;

    private static readonly Lock s_lock = new();
    private static ITestOutputHelper? s_output;
    private static int s_lines;

    public ValueTask StartAsync(IMessageSink diagnosticMessageSink)
    {
        Log.ConsoleLevel = LogLevel.Error + 1;
        Log.Written += Show;
        // A process that crashes or hangs has no more output of its tests: "./test" shows the end of this file.
        Log.ToFile(Environment.GetEnvironmentVariable("GULLWAKE_TEST_LOG"));
        return default;
    }

    public ValueTask StopAsync() => default;

    private static void Show(LogLevel level, string text)
    {
        if (level < LogLevel.Warning || TestContext.Current.TestOutputHelper is not { } output)
            return;
        lock (s_lock)
        {
            if (output != s_output)
                (s_output, s_lines) = (output, 0);
            if (++s_lines > MostLines + 1)
                return;
            try
            {
                output.WriteLine(s_lines <= MostLines ? $"{level}: {text}" : "And more: GULLWAKE_TEST_LOG=FILE keeps all.");
            }
            catch (InvalidOperationException)
            {
                // The test that started this thread is over.
            }
        }
    }
}
