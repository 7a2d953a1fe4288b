using System.Xml.Linq;

namespace Zorth.Engine;

/// <summary>One use of a template file: the root object, where paths begin, and the arguments for its "$word" placeholders.</summary>
internal sealed class TemplateScope(string file, TemplateScope? user, XElement? use)
{
    public readonly string File = file;
    public SceneObject? Root;
    public readonly HashSet<string> Asked = [];

    /// <summary>
    /// Finds the value of an attribute and the scope in which that was written. For "$word" that is the argument of the template's user, or null if
    /// there is none; "$word:default" has a default.
    /// </summary>
    public (string Text, TemplateScope Scope, XObject At)? Resolve(XAttribute attribute)
    {
        var text = attribute.Value;
        if (text.Length < 2 || text[0] != '$' || !char.IsLetter(text[1]))
            return (text, this, attribute);
        var colon = text.IndexOf(':');
        var word = colon < 0 ? text[1..] : text[1..colon];
        Asked.Add(word);
        if (use?.Attribute(word) is { } given && user?.Resolve(given) is { } value)
            return value;
        return colon < 0 ? null : (text[(colon + 1)..], this, attribute);
    }
}
