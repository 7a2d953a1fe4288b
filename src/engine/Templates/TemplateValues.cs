/*
 * Turns the text of an attribute into a value of the type that a field or parameter needs. Read
 * chooses the way by that type alone, and calls itself again for the items of lists and the
 * arguments of event calls. Paths to objects begin at the root, while "self" and the search for
 * event methods begin at the owner, so both are handed down through the calls. Text that doesn't
 * fit is answered with a FormatException, whose message tells what is wrong.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;
using System.Reflection;

namespace Zorth.Engine;

/// <summary>Converts texts of templates to values of bound fields.</summary>
internal static class TemplateValues
{
    public static object? Read(Type type, string text, SceneObject root, Component owner)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type == typeof(string))
            return text.Replace("\\n", "\n");
        if (type.IsAssignableTo(typeof(UiEvent)))
            return ReadEvent(type, text, root, owner);
        if (type.IsArray)
            return ReadList(type.GetElementType()!, text, root, owner, type);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
            return ReadList(type.GetGenericArguments()[0], text, root, owner, type);
        // This comes before the test for content, so that the text for a SceneObject is a path
        // within the tree; a template needs "@" in front. An interface is taken as something that
        // a component implements.
        if (type == typeof(SceneObject) || type.IsAssignableTo(typeof(Component)) || type.IsInterface)
            return ReadReference(type, text, root, owner);
        if (type.IsValueType)
            return ReadValue(type, text);
        // An empty text clears the field, but a name that can't be loaded is an error.
        if (Content.CanLoad(type))
            return text.Length == 0 ? null : Content.Load(type, text) ?? throw new FormatException($"there is no {type.Name} \"{text}\"");
        if (FindParse(type) is { } parse)
            return parse(text);
        throw new FormatException($"templates can't write a {type.Name}");
    }

    private static object ReadValue(Type type, string text)
    {
        var invariant = CultureInfo.InvariantCulture;
        if (type == typeof(bool))
            return text switch { "true" => true, "false" => false, _ => throw new FormatException($"\"{text}\" is neither true nor false") };
        // Enum.TryParse wants commas between flags, so "A B" becomes "A,B" and gives both. Upper
        // and lower case must match.
        if (type.IsEnum)
            return Enum.TryParse(type, text.Replace(' ', ','), false, out var value) ? value : throw new FormatException($"\"{text}\" is no {type.Name}");
        if (type == typeof(Colour))
            return Colour.Parse(text);
        if (type == typeof(Vector2) || type == typeof(Vector3) || type == typeof(Vector4) || type == typeof(Quaternion))
        {
            var parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(p => float.Parse(p, invariant)).ToArray();
            // A single number serves for both parts, as parts[^1] is then parts[0].
            if (type == typeof(Vector2) && parts.Length is 1 or 2)
                return new Vector2(parts[0], parts[^1]);
            if (type == typeof(Vector3) && parts.Length is 1 or 3)
                return parts.Length == 1 ? new Vector3(parts[0]) : new Vector3(parts[0], parts[1], parts[2]);
            // Three angles, not the four parts of the quaternion itself.
            if (type == typeof(Quaternion) && parts.Length == 3)
                return Angles.ToQuaternion(new Vector3(parts[0], parts[1], parts[2]));
            if (type == typeof(Vector4) && parts.Length is 1 or 4)
                return parts.Length == 1 ? new Vector4(parts[0]) : new Vector4(parts[0], parts[1], parts[2], parts[3]);
            throw new FormatException($"\"{text}\" has the wrong number of parts for a {type.Name}");
        }
        if (type.IsPrimitive)
        {
            // Malformed text already throws a FormatException; the others are turned into one,
            // such as the overflow when "300" is read for a byte.
            try { return Convert.ChangeType(text, type, invariant); }
            catch (Exception e) when (e is InvalidCastException or OverflowException) { throw new FormatException(e.Message); }
        }
        return FindParse(type) is { } parse ? parse(text) : throw new FormatException($"templates can't write a {type.Name}");
    }

    /// <summary>Finds the static Parse method of a type.</summary>
    private static Func<string, object>? FindParse(Type type)
    {
        var method = type.GetMethod("Parse", BindingFlags.Static | BindingFlags.Public, [typeof(string)]);
        return method == null ? null : text =>
        {
            // Reflection wraps whatever Parse throws, and the wrapper's message says nothing of
            // the cause, so the inner message is passed on.
            try { return method.Invoke(null, [text])!; }
            catch (TargetInvocationException e) when (e.InnerException != null) { throw new FormatException(e.InnerException.Message); }
        };
    }

    private static object? ReadReference(Type type, string text, SceneObject root, Component owner)
    {
        if (text.Length == 0)
            return null;
        // "@" refers to the loaded template itself, not to an object in the tree being built.
        if (text[0] == '@')
        {
            var template = Content.Load<SceneObject>(text[1..]) ?? throw new FormatException($"there is no template \"{text[1..]}\"");
            return Pick(type, template, text);
        }
        var o = text switch
        {
            "." => root,
            "self" => owner.Object,
            _ => root.Find(text),
        };
        return Pick(type, o ?? throw new FormatException($"no object stands at \"{text}\""), text);
    }

    /// <summary>
    /// Looks only at the object's own components, not at its children, and takes the first that is
    /// of the type, derives from it or implements it.
    /// </summary>
    private static object Pick(Type type, SceneObject o, string text) =>
        type == typeof(SceneObject) ? o : o.Components.FirstOrDefault(type.IsInstanceOfType) ?? throw new FormatException($"\"{text}\" has no {type.Name}");

    /// <summary>
    /// An empty text gives an empty list, not null. The values are gathered first because an array
    /// needs its length when it is created.
    /// </summary>
    private static IEnumerable ReadList(Type item, string text, SceneObject root, Component owner, Type type)
    {
        var values = new List<object?>();
        foreach (var part in text.Split(';', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            if (part.EndsWith("/*", StringComparison.Ordinal) || part == "*")
            {
                var parent = part == "*" ? root : root.Find(part[..^2]) ?? throw new FormatException($"no object stands at \"{part[..^2]}\"");
                foreach (var child in parent.Children)
                {
                    // A child without the wanted component is left out silently, whereas a path
                    // that names such an object throws in Pick.
                    if (item == typeof(SceneObject))
                        values.Add(child);
                    else if (child.Components.FirstOrDefault(item.IsInstanceOfType) is { } found)
                        values.Add(found);
                }
            }
            else
            {
                values.Add(Read(item, part, root, owner));
            }
        }
        if (type.IsArray)
        {
            var array = Array.CreateInstance(item, values.Count);
            for (var i = 0; i < values.Count; i++)
                array.SetValue(values[i], i);
            return array;
        }
        var list = (IList)Activator.CreateInstance(type)!;
        foreach (var value in values)
            list.Add(value);
        return list;
    }

    /// <summary>Reads the methods that an event calls, such as "Close" or "ShowTab(2)", separated by ";". Each belongs to the nearest component, on this object or above, that has it.</summary>
    private static UiEvent ReadEvent(Type type, string text, SceneObject root, Component owner)
    {
        var made = (UiEvent)Activator.CreateInstance(type)!;
        foreach (var call in text.Split(';', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            // "ShowTab(2)" gives the name "ShowTab" and the argument "2"; without a bracket the
            // argument is null.
            var open = call.IndexOf('(');
            var name = open < 0 ? call : call[..open];
            var argument = open < 0 ? null : call[(open + 1)..].TrimEnd(')');
            var found = FindMethod(name, argument, root, owner) ?? throw new FormatException($"no component here or above has a method \"{name}\" that fits");
            if (found.Target.Object == owner.Object && found.Method.Name == nameof(Button.Click) && owner is Button)
                throw new FormatException($"\"{name}\" clicks this button itself, which would never end");
            made.Bind(found);
        }
        return made;
    }

    /// <summary>
    /// Climbs from the owner's object through its parents, trying the components of each in order
    /// and every component's class before its base classes. The first method that fits wins, so a
    /// nearer one hides those further up. Null means that none was found, which ReadEvent reports.
    /// </summary>
    private static BoundCall? FindMethod(string name, string? argument, SceneObject root, Component owner)
    {
        for (var o = owner.Object; o != null; o = o.Parent)
        {
            foreach (var component in o.Components)
            {
                // Methods of the base classes, such as End, aren't meant.
                for (var t = component.GetType(); t != null && t != typeof(Behaviour) && t != typeof(Component); t = t.BaseType)
                {
                    // Each class is asked only for the methods it declares itself, because private
                    // methods of a base class aren't listed for the derived class.
                    foreach (var method in t.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                    {
                        var parameters = method.GetParameters();
                        // An argument needs a method with one parameter. Without an argument, a
                        // method with one parameter fits too, and the call is told below that no
                        // argument was given.
                        if (method.Name != name || parameters.Length > 1 || argument != null && parameters.Length == 0)
                            continue;
                        // The component found becomes the owner, so "self" within the argument
                        // means the object that is called. An argument that can't be read throws
                        // here, and the search doesn't go on to another method.
                        var value = argument != null ? Read(parameters[0].ParameterType, argument, root, component) : null;
                        return new BoundCall(component, method, argument != null, value);
                    }
                }
            }
        }
        return null;
    }
}
