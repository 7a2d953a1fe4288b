using System.Runtime.CompilerServices;
using Zorth.Engine;

// The engine has one current scene and one clock, so these tests take turns.
[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]

namespace Zorth.Client.Tests;

internal static class AssemblySetup
{
    /// <summary>Many tests provoke errors; what they log would hide the failures.</summary>
    [ModuleInitializer]
    internal static void Quieten() => Log.ConsoleLevel = LogLevel.Error + 1;

    [ModuleInitializer]
    internal static void BringTemplates() => Templates.Folders.Add("../tests/templates");
}
