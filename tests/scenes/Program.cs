using Xunit.MicrosoftTestingPlatform;
using Xunit.Runner.InProc.SystemConsole;

namespace Zorth.Scenes;

/// <summary>Shows the scenes in a window if asked to (--scenes, --pictures FOLDER), else tests them.</summary>
public static class Program
{
    public static int Main(string[] args)
    {
        if (args.Contains("--scenes") || args.Contains("--pictures"))
            return SceneBrowser.Run(args);
        if (args.Any(a => a is "--server" or "--internal-msbuild-node"))
            return TestPlatformTestFramework.RunAsync(args, SelfRegisteredExtensions.AddSelfRegisteredExtensions).GetAwaiter().GetResult();
        return ConsoleRunner.Run(args).GetAwaiter().GetResult();
    }
}
