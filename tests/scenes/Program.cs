using Xunit.MicrosoftTestingPlatform;
using Xunit.Runner.InProc.SystemConsole;

namespace Zorth.Scenes;

/// <summary>Shows the scenes if asked to (--scenes, --pictures FOLDER, --texts), else tests them.</summary>
public static class Program
{
    public static int Main(string[] args)
    {
        if (args.Any(a => a is "--scenes" or "--pictures" or "--texts" or "--icon"))
            return SceneBrowser.Run(args);
        if (args.Any(a => a is "--server" or "--internal-msbuild-node"))
            return TestPlatformTestFramework.RunAsync(args, SelfRegisteredExtensions.AddSelfRegisteredExtensions).GetAwaiter().GetResult();
        return ConsoleRunner.Run(args).GetAwaiter().GetResult();
    }
}
