using System.Runtime.CompilerServices;
using Zorth.Engine;

// The engine has one current scene and one clock, so these tests take turns.
[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]

namespace Zorth.Client.Tests;

internal static class AssemblySetup
{
    [ModuleInitializer]
    internal static void BringTemplates() => Templates.Folders.Add("../tests/templates");
}
