using System.Reflection;
using System.Runtime.CompilerServices;

namespace Zorth.Engine;

/// <summary>Compiles code on another thread before it is needed. Otherwise frames in which something happens for the first time, such as a shot, would wait for the compiler.</summary>
public static class EarlyCompiler
{
    private const BindingFlags Own = BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>Compiles all methods of an assembly; the result ends when that is done.</summary>
    /// <param name="calm">The generic code that the methods call takes longer, so it is compiled after this has ended.</param>
    /// <param name="excluded">Namespaces to leave out.</param>
    public static Task Run(Assembly assembly, Task calm, params string[] excluded)
    {
        var work = new TaskCompletionSource();
        var thread = new Thread(() =>
        {
            var types = assembly.GetTypes().Where(type => type.Namespace != null && !excluded.Contains(type.Namespace)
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

    /// <summary>Compiles one method, unless it has been compiled already.</summary>
    internal static void Compile(RuntimeMethodHandle method, params RuntimeTypeHandle[] arguments)
    {
        // Without this the runtime takes a virtual method that was never called for compiled.
        method.GetFunctionPointer();
        RuntimeHelpers.PrepareMethod(method, arguments);
    }

    private static void Prepare(Type type, Action<MethodBase> prepare)
    {
        foreach (var method in type.GetMethods(Own).Concat<MethodBase>(type.GetConstructors(Own)))
        {
            // Imported functions of native libraries have no code to compile, and their library may belong to another system.
            if (method.IsAbstract || method.ContainsGenericParameters || method.IsStatic && method.IsConstructor || method.Attributes.HasFlag(MethodAttributes.PinvokeImpl))
                continue;
            // A method that can't be compiled throws when it is called.
            try { prepare(method); }
            catch (Exception e) { Log.Info($"{type.Name}.{method.Name} isn't compiled early: {e.Message}"); }
        }
    }
}
