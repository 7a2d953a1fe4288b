using System.Xml.Linq;

namespace Zorth.Engine;

/// <summary>One use of a template file: its root, from which paths lead, and what its user passed for "$word".</summary>
internal sealed class TemplateScope(string file, TemplateScope? user, XElement? use)
{
    public readonly string File = file;
    public SceneObject? Root;
    public readonly HashSet<string> Asked = [];

    /// <summary>The value behind an attribute and the scope that it was written in; null if it was "$word" and the user gave none. "$word:other" takes the other then.</summary>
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
