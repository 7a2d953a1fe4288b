/*
 * Turns the XML of templates into scene objects in two passes. Build, Fill, AddChild and
 * AddComponent first create the objects and components and only collect the texts of fields in
 * m_settings; Finish then converts and sets them, when each path can find its object. A template
 * that is used gets its own scope, is built from its own XML, and is then changed by the element
 * that uses it. Faults are reported with file and line, and building goes on with the next
 * element. Inspect works on the collected components, so it belongs after a build.
 */
using System.Reflection;
using System.Xml;
using System.Xml.Linq;

namespace Zorth.Engine;

/// <summary>Builds the objects of a template, with the templates that it uses. Fields are set last, since they may refer to any object by its path.</summary>
internal sealed class TemplateBuilder
{
    /// <summary>
    /// Attributes that an element handles itself. Others are taken as arguments for the template
    /// that it uses, or reported.
    /// </summary>
    private static readonly HashSet<string> s_own =
    [
        "name", "of", "active", "tag", "layer", "width", "height", "left", "right", "top", "bottom", "fill", "anchors", "pivot", "at", "size", "turn", "scale",
    ];

    /// <summary>
    /// Scope and At come from the resolved value, not from the element that sets the field: paths
    /// start at the root of that scope, and a problem names that place.
    /// </summary>
    private sealed record Setting(Component Component, BoundField Field, string Text, TemplateScope Scope, XObject At);

    /// <summary>
    /// Keyed by component and field, so a later text replaces an earlier one. Since a template is
    /// built before the element that uses it is applied, the user's value wins.
    /// </summary>
    private readonly Dictionary<(Component, string), Setting> m_settings = [];
    /// <summary>
    /// Where each component was first mentioned, for reports. Excused holds fields whose attribute
    /// resolved to nothing; Finish doesn't demand those.
    /// </summary>
    private readonly Dictionary<Component, (TemplateScope Scope, XElement At, HashSet<string> Excused)> m_made = [];
    private int m_depth;

    public SceneObject? BuildFile(string path, XElement root)
    {
        var scope = new TemplateScope(path + ".xml", null, null);
        if (Build(root, scope, null) is not { } built)
            return null;
        // Must be set before Finish, which looks up paths from the root of the scope.
        scope.Root = built;
        Finish();
        return built;
    }

    public IReadOnlyList<SceneObject> BuildScene(string path, XElement root)
    {
        // A temporary root holds the top-level objects, so that paths can lead from one to
        // another. It is given up after Finish, and the objects are returned without a parent.
        var scope = new TemplateScope(path + ".xml", null, null) { Root = new SceneObject("scene") };
        foreach (var element in root.Elements())
        {
            if (Build(element, scope, null) is { } built)
                scope.Root.AdoptSilently(built);
        }
        Finish();
        var roots = scope.Root.Children.ToArray();
        foreach (var o in roots)
            o.Detach();
        return roots;
    }

    /// <summary>
    /// The number is 0 if the XML was loaded without line information.
    /// </summary>
    private static int Line(XObject at) => ((IXmlLineInfo)at).LineNumber;

    private static void Problem(TemplateScope scope, XObject at, string text) => Templates.Report(new TemplateProblem(scope.File, Line(at), text));

    /// <summary>
    /// Makes the object for &lt;object&gt;, for &lt;use&gt; with the template named in "of", or for
    /// any other element with a template from "ui/", so that &lt;button&gt; reads "ui/button". Null
    /// means that the problem was reported; callers then leave the element out.
    /// </summary>
    private SceneObject? Build(XElement element, TemplateScope scope, SceneObject? parent)
    {
        var kind = element.Name.LocalName;
        if (kind == "object")
        {
            var created = new SceneObject("Object", NeedsRect(element, parent));
            Fill(created, element, scope, parent, null);
            return created;
        }
        var path = kind == "use" ? element.Attribute("of") is { } of ? scope.Resolve(of)?.Text : null : "ui/" + kind;
        if (path == null)
        {
            Problem(scope, element, "<use> needs a template: of=\"…\"");
            return null;
        }
        if (Templates.Read(path) is not { } root)
        {
            Problem(scope, element, $"there is no template \"{path}\"");
            return null;
        }
        // Stops templates that use each other in a circle, which would otherwise recurse until the
        // stack overflows. Only the nesting is counted: 41 levels pass, the next is refused.
        if (m_depth > 40)
        {
            Problem(scope, element, $"\"{path}\" uses itself");
            return null;
        }
        m_depth++;
        var inner = new TemplateScope(path + ".xml", scope, element);
        // The template's own root element is built in the inner scope, where its arguments are
        // found. The using element is applied afterwards in the outer scope, and so overrides it.
        var built = Build(root, inner, parent);
        m_depth--;
        if (built == null)
            return null;
        inner.Root = built;
        Fill(built, element, scope, parent, inner);
        return built;
    }

    /// <summary>
    /// The kind of transform is chosen when the object is created, so this looks ahead: a rect is
    /// needed below another rect, with any attribute that only rects have, or for a Canvas. The
    /// attributes "at", "turn" and "scale" alone don't call for one.
    /// </summary>
    private static bool NeedsRect(XElement element, SceneObject? parent) =>
        parent?.Transform is RectTransform
        || element.Attributes().Any(a => a.Name.LocalName is "width" or "height" or "left" or "right" or "top" or "bottom" or "fill" or "anchors" or "pivot" or "size")
        || element.Element("Canvas") != null;

    /// <summary>Applies an element to its object: attributes, components and children. If the object comes from another template, this changes what exists there.</summary>
    private void Fill(SceneObject o, XElement element, TemplateScope scope, SceneObject? parent, TemplateScope? used, bool mayChange = false)
    {
        foreach (var attribute in element.Attributes())
        {
            var name = attribute.Name.LocalName;
            if (!s_own.Contains(name))
            {
                // An unknown attribute is fine if the used template has asked for an argument of
                // that name. This catches misspelled arguments, and is why the template must be
                // built first.
                if (used == null || !used.Asked.Contains(name))
                    Problem(scope, attribute, $"<{element.Name.LocalName}> has no attribute \"{name}\"");
                continue;
            }
            // An attribute that resolves to nothing leaves the object as it is, for instance with
            // the name from its template.
            if (name == "of" || scope.Resolve(attribute) is not { } value)
                continue;
            switch (name)
            {
                case "name":
                    o.Name = value.Text;
                    break;
                case "tag":
                    o.Tag = value.Text;
                    break;
                case "active":
                    // Any text but "false" counts as active.
                    o.SetActiveSilently(value.Text != "false");
                    break;
                case "layer":
                    o.Layer = (int)Number(value.Text, scope, attribute);
                    break;
            }
        }
        TemplatePlacement.Apply(o, element, scope, attribute => Number(attribute.Text, attribute.Scope, attribute.At));
        // Begins empty for each element: the first <Image> of a using element finds the component
        // that the template made, while a second one in the same element no longer does.
        var filled = new HashSet<Component>();
        foreach (var child in element.Elements())
        {
            // Upper case means a component, lower case a child object.
            if (char.IsUpper(child.Name.LocalName[0]))
                AddComponent(o, child, scope, filled);
            else
                AddChild(o, child, scope, mayChange || used != null);
        }
    }

    /// <summary>
    /// A bad number is reported and counts as 0, so the rest of the element is still applied.
    /// </summary>
    private static float Number(string text, TemplateScope scope, XObject at)
    {
        if (float.TryParse(text, System.Globalization.CultureInfo.InvariantCulture, out var number))
            return number;
        Problem(scope, at, $"\"{text}\" is no number");
        return 0;
    }

    /// <summary>
    /// Within a used template, a child with the name of an existing one changes that object instead
    /// of adding another. In a plain &lt;object&gt; no names are compared, so two children of the
    /// same name both remain.
    /// </summary>
    private void AddChild(SceneObject o, XElement child, TemplateScope scope, bool mayChange)
    {
        var name = child.Attribute("name") is { } given ? scope.Resolve(given)?.Text : null;
        var existing = mayChange && name != null ? o.Children.FirstOrDefault(c => c.Name == name) : null;
        // An <object> is merged into what exists, and so is any element if the existing object has
        // no children and just one component. Otherwise the object is built anew.
        if (existing != null && (child.Name.LocalName == "object" || existing.Children.Count == 0 && existing.Components.Count == 1))
        {
            Fill(existing, child, scope, o, null, true);
            return;
        }
        if (existing != null)
        {
            // The same template is used again with other arguments: the existing object is changed in its place.
            Rebuild(o, existing, child, scope);
            return;
        }
        if (Build(child, scope, o) is { } created && created.Parent == null)
            o.AdoptSilently(created);
    }

    private void Rebuild(SceneObject o, SceneObject existing, XElement child, TemplateScope scope)
    {
        var index = o.ChildList.IndexOf(existing);
        // Forgets the components of the old object. Finish would otherwise still set their fields
        // and report what they lack, though they are no longer part of the result.
        foreach (var component in existing.GetAllInChildren<Component>(true))
        {
            m_made.Remove(component);
            foreach (var key in m_settings.Keys.Where(k => k.Item1 == component).ToArray())
                m_settings.Remove(key);
        }
        if (Build(child, scope, o) is not { } created)
            return;
        existing.Detach();
        if (created.Parent == null)
            o.AdoptSilently(created);
        // Moves the new object to the index of the old one, so that the order of the siblings
        // stays the same.
        o.ChildList.Remove(created);
        o.ChildList.Insert(index, created);
    }

    /// <summary>Sets the fields of the object's component of this type, or adds one. A type that occurs twice in one element adds two.</summary>
    private void AddComponent(SceneObject o, XElement element, TemplateScope scope, HashSet<Component> filled)
    {
        var name = element.Name.LocalName;
        if (Templates.ComponentType(name) is not { } type)
        {
            Problem(scope, element, $"there is no component \"{name}\"");
            return;
        }
        Component component;
        // The constructor of a component may throw; that costs only this component, not the whole
        // template.
        try
        {
            component = o.Components.FirstOrDefault(c => c.GetType() == type && !filled.Contains(c)) ?? o.AddSilently(type);
            filled.Add(component);
        }
        catch (Exception e)
        {
            Problem(scope, element, $"{name} can't be created: {e.Message}");
            return;
        }
        // The first mention is kept: if a using element changes the component later, a missing
        // field is still reported where the template made it.
        if (!m_made.TryGetValue(component, out var known))
            m_made[component] = known = (scope, element, []);
        var fields = TypeFacts.Of(type).Fields;
        foreach (var attribute in element.Attributes())
        {
            var word = attribute.Name.LocalName;
            // Enabled is not a bound field and can't refer to other objects, so it is applied at
            // once.
            if (word == "Enabled")
            {
                if (scope.Resolve(attribute) is { } enabled)
                    component.SetEnabledQuietly(enabled.Text != "false");
                continue;
            }
            if (fields.FirstOrDefault(f => f.Name == word) is not { } field)
            {
                Problem(scope, attribute, $"{name} has no bound field \"{word}\"");
                continue;
            }
            // A value is only noted here, as it may name an object that isn't built yet. If it
            // resolves to nothing, an earlier text for the same field stays in force.
            if (scope.Resolve(attribute) is { } value)
                m_settings[(component, word)] = new Setting(component, field, value.Text, value.Scope, value.At);
            else
                known.Excused.Add(word);
        }
    }

    /// <summary>Runs a check on each component and reports the faults with file and line.</summary>
    public void Inspect(Func<Component, string?> findFault)
    {
        // Covers the components that an element has named, each at the place of its first mention.
        foreach (var (component, (scope, at, _)) in m_made)
        {
            if (findFault(component) is { } fault)
                Problem(scope, at, fault);
        }
    }

    private void Finish()
    {
        foreach (var setting in m_settings.Values)
        {
            try
            {
                setting.Field.Set(setting.Component, TemplateValues.Read(setting.Field.Info.FieldType, setting.Text, setting.Scope.Root!, setting.Component));
            }
            catch (FormatException e)
            {
                Problem(setting.Scope, setting.At, $"{setting.Component.GetType().Name}.{setting.Field.Name}: {e.Message}");
            }
            catch (TargetInvocationException e)
            {
                // An exception thrown by code called through reflection arrives wrapped; the
                // useful message is in the inner one.
                Problem(setting.Scope, setting.At, $"{setting.Component.GetType().Name}.{setting.Field.Name}: {e.InnerException?.Message}");
            }
        }
        // Runs after all fields are set, as a value may come from any element. A required field
        // that is null is reported unless it is excused or has a setting, whose failure was
        // already reported above.
        foreach (var (component, (scope, at, excused)) in m_made)
        {
            foreach (var field in TypeFacts.Of(component.GetType()).Fields)
            {
                if (!field.Optional && field.Get(component) == null && !excused.Contains(field.Name) && !m_settings.ContainsKey((component, field.Name)))
                    Problem(scope, at, $"{component.GetType().Name} needs \"{field.Name}\"");
            }
        }
    }
}
