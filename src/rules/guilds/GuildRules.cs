using System.Text.RegularExpressions;
using Zorth.Rules.Tables;
using Flags = Zorth.Data.Group.GroupFlags;
using Group = Zorth.Data.Group;

namespace Zorth.Rules.Guilds;

/// <summary>Checks a guild's name, tag, description and settings against the limits in the tables: while the player types, and again on the server.</summary>
public static class GuildRules
{
    /// <summary>Names of a guild's texts in the keys of the configuration, to be passed as "part".</summary>
    public const string Name = "NAME", Tag = "TAG", Description = "DESC";

    /// <summary>Whether guilds can set a minimum of infamy for new members.</summary>
    public static bool HasInfamyLimit => StaticData.GetConfigBoolOrDefault("GUILD_INFAMY_LIMIT_ENABLED", false);

    public static uint MinInfamy => StaticData.GetConfigUIntOrDefault("GUILD_INFAMY_LIMIT_MINVALUE", 0);

    public static uint MaxInfamy => StaticData.GetConfigUIntOrDefault("GUILD_INFAMY_LIMIT_MAXVALUE", uint.MaxValue);

    public static int MinLength(string part) => StaticData.GetConfigInt($"GUILD_{part}_MINLEN");

    public static int MaxLength(string part) => StaticData.GetConfigInt($"GUILD_{part}_MAXLEN");

    public static bool HasLength(string text, string part) => text.Length >= MinLength(part) && text.Length <= MaxLength(part);

    /// <summary>Removes everything from a name that the tables forbid.</summary>
    public static string RemoveForbidden(string name)
    {
        foreach (var pattern in (StaticData.GetConfigString("GUILD_NAME_RESTRICTIONS_VALIDATORS") ?? "").Split(',').Where(pattern => pattern.Length > 0))
            name = Regex.Replace(name, pattern, "", RegexOptions.IgnoreCase);
        return name;
    }

    public static bool IsName(string? name) => name != null && HasLength(name.Trim(), Name) && RemoveForbidden(name) == name;

    /// <summary>A typed letter as a tag shows it, in capitals; null if tags can't contain it.</summary>
    public static char? ToTagLetter(char letter)
    {
        letter = char.ToUpperInvariant(letter);
        return Regex.IsMatch(letter.ToString(), StaticData.GetConfigString("GUILD_TAG_VALIDATOR") ?? "", RegexOptions.IgnoreCase) ? letter : null;
    }

    public static bool IsTag(string? tag) => tag != null && HasLength(tag, Tag) && tag.All(letter => ToTagLetter(letter) == letter);

    public static bool IsDescription(string? text) => HasLength(text ?? "", Description);

    /// <summary>Reads the minimum of infamy that a player typed: 0, which is no limit, for an empty text; null for anything but a number in the allowed range.</summary>
    public static uint? ParseMinInfamy(string text) => text.Length == 0 ? 0 : uint.TryParse(text, out var value) && value >= MinInfamy && value <= MaxInfamy ? value : null;

    /// <summary>Whether a guild's settings other than name and tag are valid; those that aren't specified are.</summary>
    public static bool AreValid(Group.Properties properties) =>
        (!properties.descriptionSpecified || IsDescription(properties.description))
        && (!properties.flagsSpecified || properties.flags is (int)Flags.GROUP_NONE or (int)Flags.GROUP_INVITEONLY or (int)Flags.GROUP_BYREQUEST)
        && (!properties.minimum_infamySpecified || properties.minimum_infamy == 0 || properties.minimum_infamy >= MinInfamy && properties.minimum_infamy <= MaxInfamy);
}
