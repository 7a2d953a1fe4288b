using System.Reflection;
using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>Compiles code on a worker before it is needed. Otherwise the frame of the first shot, or of the first splash, waits for the compiler.</summary>
public static class EarlyCompiler
{
    private const BindingFlags Own = BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    /// <param name="namespaces">In which it is worth the while.</param>
    public static Task Run(Assembly assembly, params string[] namespaces)
    {
        var work = new TaskCompletionSource();
        var thread = new Thread(() =>
        {
            foreach (var type in assembly.GetTypes())
            {
                if (!type.ContainsGenericParameters && namespaces.Contains(type.Namespace))
                    Prepare(type);
            }
            work.SetResult();
        })
        { IsBackground = true, Priority = ThreadPriority.BelowNormal, Name = "Early compiler" };
        thread.Start();
        return work.Task;
    }

    private static void Prepare(Type type)
    {
        foreach (var method in type.GetMethods(Own).Concat<MethodBase>(type.GetConstructors(Own)))
        {
            if (method.IsAbstract || method.ContainsGenericParameters || method.IsStatic && method.IsConstructor)
                continue;
            // Whoever calls what can't be compiled hears of it then.
            try { RuntimeHelpers.PrepareMethod(method.MethodHandle); }
            catch (Exception e) { Log.Info($"{type.Name}.{method.Name} isn't compiled early: {e.Message}"); }
        }
    }
}
