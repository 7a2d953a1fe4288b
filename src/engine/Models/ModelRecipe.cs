namespace Zorth.Engine;

/// <summary>The description of a model: its first line, with the colours that can be changed, and its parts.</summary>
internal sealed class ModelRecipe
{
    public string Name { get; }
    public RecipeLine Line { get; }
    public Dictionary<string, string> Colours { get; } = [];

    /// <summary>Whether all of its parts are kept or left out together at low levels of detail.</summary>
    public bool Whole { get; }

    /// <summary>Whether it casts no shadow on its surroundings: thin models would make spots instead of fine lines.</summary>
    public bool Shadowless { get; }

    /// <summary>The direction from which its picture is made: degrees to port of the bow, and above it.</summary>
    public (float Turn, float Height)? View { get; }

    public ModelRecipe(RecipeLine line)
    {
        Line = line;
        if (line.Values.Length == 0)
            throw line.MakeError("a model without a name");
        Name = line.Values[0];
        foreach (var word in line.Values.AsSpan(1))
        {
            if (word == "whole")
                Whole = true;
            else if (word == "shadowless")
                Shadowless = true;
            else
                throw line.MakeError($"unknown word \"{word}\"");
        }
        if (line.Option("view") is { } view)
        {
            var place = line.ParsePair(view);
            View = (place.X, place.Y);
        }
        foreach (var (name, colour) in line.Options)
        {
            if (name != "view")
                Colours.Add(name, colour);
        }
    }
}
