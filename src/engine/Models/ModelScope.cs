using System.Globalization;
using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// Finds the colours that the lines of a model name: those of its first line, which its user can replace, then those of the palette.
/// The colours of the ship and the team also apply to the models that it uses.
/// </summary>
internal sealed class ModelScope(IReadOnlyDictionary<string, ModelPaint> palette)
{
    private readonly Dictionary<string, ModelPaint> m_own = [];

    public ModelScope Enter(ModelRecipe model, RecipeLine user, IEnumerable<KeyValuePair<string, string>> changes)
    {
        var inner = new ModelScope(palette);
        foreach (var name in (string[])["skin", "team"])
        {
            if (m_own.TryGetValue(name, out var paint))
                inner.m_own[name] = paint;
        }
        var changed = changes.ToDictionary();
        foreach (var (name, otherwise) in model.Colours)
            inner.m_own[name] = changed.Remove(name, out var change) ? Find(change, user) : inner.Find(otherwise, model.Line);
        foreach (var (name, change) in changed)
            inner.m_own[name] = name is "skin" or "team" ? Find(change, user) : throw user.MakeError($"\"{model.Name}\" has no colour \"{name}\" to change");
        return inner;
    }

    public ModelPaint Find(string text, RecipeLine line)
    {
        var star = text.IndexOf('*');
        var name = star < 0 ? text : text[..star];
        if (!m_own.TryGetValue(name, out var paint) && !palette.TryGetValue(name, out paint))
            paint = new(Rgb(name) ?? throw line.MakeError($"unknown colour \"{name}\""), false);
        return star < 0 ? paint : paint.Times(line.ParseNumber(text[(star + 1)..]));
    }

    public static Vector3? Rgb(string text) =>
        text.Length == 7 && text[0] == '#' && int.TryParse(text.AsSpan(1), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var value)
            ? new Vector3(value >> 16, value >> 8 & 255, value & 255) / 255
            : null;
}
