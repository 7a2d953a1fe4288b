using System.Text.RegularExpressions;
using Zorth.Rules.Tables;
using Flags = Zorth.Data.Group.GroupFlags;
using Group = Zorth.Data.Group;

namespace Zorth.Rules.Guilds;

/// <summary>What a guild may be called and say, as the tables have it; asked while the player types, and again by the server.</summary>
public static class GuildRules
{
    public const string Name = "NAME", Tag = "TAG", Description = "DESC";

    /// <summary>Whether a minimum of infamy can be asked of those who join.</summary>
    public static bool HasInfamyLimit => StaticData.GetConfigBoolOrDefault("GUILD_INFAMY_LIMIT_ENABLED", false);

    public static uint LeastInfamy => StaticData.GetConfigUIntOrDefault("GUILD_INFAMY_LIMIT_MINVALUE", 0);

    public static uint MostInfamy => StaticData.GetConfigUIntOrDefault("GUILD_INFAMY_LIMIT_MAXVALUE", uint.MaxValue);

    public static int ShortestOf(string part) => StaticData.GetConfigInt($"GUILD_{part}_MINLEN");

    public static int LongestOf(string part) => StaticData.GetConfigInt($"GUILD_{part}_MAXLEN");

    public static bool HasLength(string text, string part) => text.Length >= ShortestOf(part) && text.Length <= LongestOf(part);

    /// <summary>A name without all that no name may hold.</summary>
    public static string Clean(string name)
    {
        foreach (var pattern in (StaticData.GetConfigString("GUILD_NAME_RESTRICTIONS_VALIDATORS") ?? "").Split(',').Where(pattern => pattern.Length > 0))
            name = Regex.Replace(name, pattern, "", RegexOptions.IgnoreCase);
        return name;
    }

    public static bool IsName(string? name) => name != null && HasLength(name.Trim(), Name) && Clean(name) == name;

    /// <summary>The letter as it stands in a tag, or null if it can't.</summary>
    public static char? TagLetter(char letter)
    {
        letter = char.ToUpperInvariant(letter);
        return Regex.IsMatch(letter.ToString(), StaticData.GetConfigString("GUILD_TAG_VALIDATOR") ?? "", RegexOptions.IgnoreCase) ? letter : null;
    }

    public static bool IsTag(string? tag) => tag != null && HasLength(tag, Tag) && tag.All(letter => TagLetter(letter) == letter);

    public static bool IsDescription(string? text) => HasLength(text ?? "", Description);

    /// <summary>The least infamy as it was typed; null where that is no number in the range. Nothing typed is no limit.</summary>
    public static uint? ReadInfamy(string text) => text.Length == 0 ? 0 : uint.TryParse(text, out var value) && value >= LeastInfamy && value <= MostInfamy ? value : null;

    /// <summary>Whether all but name and tag can be taken over; what isn't there is fine.</summary>
    public static bool AreValid(Group.Properties properties) =>
        (!properties.descriptionSpecified || IsDescription(properties.description))
        && (!properties.flagsSpecified || properties.flags is (int)Flags.GROUP_NONE or (int)Flags.GROUP_INVITEONLY or (int)Flags.GROUP_BYREQUEST)
        && (!properties.minimum_infamySpecified || properties.minimum_infamy == 0 || properties.minimum_infamy >= LeastInfamy && properties.minimum_infamy <= MostInfamy);
}
