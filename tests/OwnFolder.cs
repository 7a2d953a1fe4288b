using System.Runtime.CompilerServices;

namespace Zorth.Tests;

internal static class OwnFolder
{
    /// <summary>
    /// What tests leave in the temporary folder goes with them. The preferences lie there too, except for the scenes, which a developer also
    /// starts by hand: the client tidies up its data files, and those of another version's run beside this one would go.
    /// </summary>
    [ModuleInitializer]
    internal static void Take()
    {
        var folder = Directory.CreateTempSubdirectory("gullwake-tests");
        // The first is read on Linux and macOS, the second on Windows.
        Environment.SetEnvironmentVariable("TMPDIR", folder.FullName);
        Environment.SetEnvironmentVariable("TMP", folder.FullName);
        if (typeof(OwnFolder).Assembly.GetName().Name != "Zorth.Scenes")
            Environment.SetEnvironmentVariable("GULLWAKE_FOLDER", Path.Combine(folder.FullName, "gullwake"));
        AppDomain.CurrentDomain.ProcessExit += (_, _) =>
        {
            try
            {
                folder.Delete(true);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                // Something was still being written: then it stays.
            }
        };
    }
}
