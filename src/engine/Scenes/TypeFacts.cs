/*
 * Gathers by reflection how to make a component, its bound fields, its update order and which
 * Behaviour callbacks its class overrides. Of is the only way in: it builds the facts on the first
 * request for a class and hands out the same instance afterwards. UpdateLists uses the order and
 * flags to choose the lists a behaviour joins and whether OnStart must be queued.
 */
using System.Linq.Expressions;
using System.Reflection;

namespace Zorth.Engine;

/// <summary>What the engine needs to know about a component class, found by reflection and cached.</summary>
internal sealed class TypeFacts
{
    private static readonly Dictionary<Type, TypeFacts> s_known = [];

    public readonly Func<Component> Make;
    public readonly BoundField[] Fields;
    public readonly int Order;
    public readonly bool HasStart, HasUpdate, HasFixedUpdate, HasLateUpdate, HasRectChanged, HasChildrenChanged, HasPause, HasFocus, HasQuit;

    private TypeFacts(Type type)
    {
        var constructor = type.IsAbstract ? null : type.GetConstructor(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, []);
        // An abstract class or one without a parameterless constructor still gets facts; only
        // calling Make throws.
        Make = constructor == null
            ? () => throw new InvalidOperationException($"{type.Name} can't be made: it needs a constructor without parameters")
            : Expression.Lambda<Func<Component>>(Expression.New(constructor)).Compile(preferInterpretation: true);
        Fields = BoundField.Of(type);
        // An attribute on a base class counts too; without one the order is 0.
        Order = type.GetCustomAttribute<UpdateOrderAttribute>(true)?.Order ?? 0;
        HasStart = Overrides(type, "OnStart");
        HasUpdate = Overrides(type, "OnUpdate");
        HasFixedUpdate = Overrides(type, "OnFixedUpdate");
        HasLateUpdate = Overrides(type, "OnLateUpdate");
        HasRectChanged = Overrides(type, "OnRectChanged");
        HasChildrenChanged = Overrides(type, "OnChildrenChanged");
        HasPause = Overrides(type, "OnPause");
        HasFocus = Overrides(type, "OnFocus");
        HasQuit = Overrides(type, "OnQuit");
    }

    public static TypeFacts Of(Type type)
    {
        // Held while the facts are built, so threads asking at once share one instance.
        lock (s_known)
        {
            if (!s_known.TryGetValue(type, out var facts))
                s_known[type] = facts = new TypeFacts(type);
            return facts;
        }
    }

    private static bool Overrides(Type type, string callback)
    {
        if (!type.IsAssignableTo(typeof(Behaviour)))
            return false;
        // Climbs to just below Behaviour, so an override inherited from a class in between counts.
        for (var t = type; t != null && t != typeof(Behaviour); t = t.BaseType)
        {
            // GetBaseDefinition leads to the first declaration, so a method that merely hides the
            // callback isn't counted.
            if (t.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
                .Any(m => m.Name == callback && m.IsVirtual && m.GetBaseDefinition().DeclaringType == typeof(Behaviour)))
                return true;
        }
        return false;
    }
}
