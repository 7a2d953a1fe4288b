using System.Xml.Linq;

namespace Zorth.Engine;

/// <summary>One use of a template file: its root, from which paths lead, and what its user passed for "$word".</summary>
internal sealed class TemplateScope(string file, TemplateScope? user, XElement? use)
{
    public readonly string File = file;
    public SceneObject? Root;
    public readonly HashSet<string> Asked = [];

    /// <summary>The value behind an attribute and the scope that it was written in; null if it was "$word" and the user gave none.</summary>
    public (string Text, TemplateScope Scope, XObject At)? Resolve(XAttribute attribute)
    {
        var text = attribute.Value;
        if (text.Length < 2 || text[0] != '$' || !char.IsLetter(text[1]))
            return (text, this, attribute);
        var word = text[1..];
        Asked.Add(word);
        return use?.Attribute(word) is { } given && user != null ? user.Resolve(given) : null;
    }
}
