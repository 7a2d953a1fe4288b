namespace Zorth.Engine;

/// <summary>A model as written: its first line with the colours that users may change, and its parts below.</summary>
internal sealed class ModelRecipe
{
    public string Name { get; }
    public RecipeLine Line { get; }
    public Dictionary<string, string> Colours { get; } = [];

    /// <summary>All parts count as one when parts are chosen.</summary>
    public bool Whole { get; }

    /// <summary>Too thin for a shadow on the houses around it: one ray a corner would make a blot of it.</summary>
    public bool Shadowless { get; }

    /// <summary>Where the eye stands for the item's picture: degrees to port of the bow, and above it.</summary>
    public (float Turn, float Height)? View { get; }

    public ModelRecipe(RecipeLine line)
    {
        Line = line;
        if (line.Values.Length == 0)
            throw line.Wrong("a model without a name");
        Name = line.Values[0];
        foreach (var word in line.Values.AsSpan(1))
        {
            if (word == "whole")
                Whole = true;
            else if (word == "shadowless")
                Shadowless = true;
            else
                throw line.Wrong($"unknown word \"{word}\"");
        }
        if (line.Option("view") is { } view)
        {
            var place = line.Pair(view);
            View = (place.X, place.Y);
        }
        foreach (var (name, colour) in line.Options)
        {
            if (name != "view")
                Colours.Add(name, colour);
        }
    }
}
