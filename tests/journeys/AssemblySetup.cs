using System.Runtime.CompilerServices;

// The engine has one current scene and one clock, so these tests take turns.
[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]

namespace Zorth.Journeys;

internal static class AssemblySetup
{
    /// <summary>The client tidies up its data files: those of another version's run beside this one would go, and its tables with them.</summary>
    [ModuleInitializer]
    internal static void TakeOwnFolder()
    {
        var folder = Directory.CreateTempSubdirectory("gullwake-journeys");
        Environment.SetEnvironmentVariable("XDG_CONFIG_HOME", folder.FullName);
        AppDomain.CurrentDomain.ProcessExit += (_, _) => folder.Delete(true);
    }
}
