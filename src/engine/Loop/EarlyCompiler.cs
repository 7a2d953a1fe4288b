using System.Reflection;
using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>Compiles code on a worker before it is needed. Otherwise the frame of the first shot, or of the first splash, waits for the compiler.</summary>
public static class EarlyCompiler
{
    private const BindingFlags Own = BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    /// <param name="calm">What the code calls of generic types takes longer to compile, and waits for this.</param>
    /// <param name="others">Namespaces in which it isn't worth the while.</param>
    public static Task Run(Assembly assembly, Task calm, params string[] others)
    {
        var work = new TaskCompletionSource();
        var thread = new Thread(() =>
        {
            var types = assembly.GetTypes().Where(type => type.Namespace != null && !others.Contains(type.Namespace)
                && !type.ContainsGenericParameters && !type.IsAssignableTo(typeof(Delegate))).ToList();
            foreach (var type in types)
                Prepare(type, method => Compile(method.MethodHandle));
            calm.Wait();
            foreach (var type in types.Where(type => type.IsAssignableTo(typeof(Component))))
                TypeFacts.Of(type);
            foreach (var type in types)
                Prepare(type, CalledGenerics.Prepare);
            work.SetResult();
        })
        { IsBackground = true, Priority = ThreadPriority.BelowNormal, Name = "Early compiler" };
        thread.Start();
        return work.Task;
    }

    /// <summary>Compiles one method, if nobody has yet.</summary>
    internal static void Compile(RuntimeMethodHandle method, params RuntimeTypeHandle[] arguments)
    {
        // A virtual method that nobody has asked for has no address yet, and the runtime would take it for compiled.
        method.GetFunctionPointer();
        RuntimeHelpers.PrepareMethod(method, arguments);
    }

    private static void Prepare(Type type, Action<MethodBase> prepare)
    {
        foreach (var method in type.GetMethods(Own).Concat<MethodBase>(type.GetConstructors(Own)))
        {
            // Those of the system's libraries have no code here, and their library may be another system's.
            if (method.IsAbstract || method.ContainsGenericParameters || method.IsStatic && method.IsConstructor || method.Attributes.HasFlag(MethodAttributes.PinvokeImpl))
                continue;
            // Whoever calls what can't be compiled hears of it then.
            try { prepare(method); }
            catch (Exception e) { Log.Info($"{type.Name}.{method.Name} isn't compiled early: {e.Message}"); }
        }
    }
}
