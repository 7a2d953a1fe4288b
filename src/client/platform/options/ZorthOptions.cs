using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Platform;

/// <summary>
/// The values of the player's options: the stored one, or else a default, which the server's configuration can replace. The player's own
/// choices are written with <see cref="ZorthPrefs"/> under the option's key.
/// </summary>
public static class ZorthOptions
{
    /// <summary>Raised when the player closes the options, also during a battle. Who has kept a value must read it again.</summary>
    public static ZorthEvent Changed = new();

    private static readonly Dictionary<string, bool> s_boolDefaults = new()
    {
        ["controls.follow_camera"] = false,
        ["controls.double_tap"] = true,
        ["controls.auto_target"] = true,
        ["controls.auto_select_targets"] = true,
        ["controls.predictive_vertical_aiming"] = true,
        ["controls.joystick_mode"] = true,
        ["controls.sticky_throttle"] = false,
        ["controls.autopilot"] = true,
        ["controls.copilot"] = false,
        ["controls.camera_relative_steering"] = true,
        ["controls.reversing_enabled"] = false,
        ["controls.movement_indicator"] = false,
        ["controls.show_guild_tags"] = true,
        ["controls.show_highlights"] = true,
        ["controls.show_kill_messages"] = true,
        ["controls.show_player_names"] = true,
        ["quality.half_resolution"] = false,
        ["audio.effects_enabled"] = true,
        ["audio.music_enabled"] = true,
        ["notifications.new_shipment"] = true,
        ["notifications.new_quest"] = true,
        ["notifications.quests_full"] = true,
        ["notifications.training_complete"] = true,
        ["notifications.seasons"] = true,
        ["notifications.events"] = true,
    };

    private static readonly Dictionary<string, float> s_floatDefaults = new()
    {
        ["audio.effects_volume"] = 1,
        ["audio.music_volume"] = 1,
    };

    /// <summary>Temporary values, each with the value that was stored when it was set.</summary>
    private static readonly Dictionary<string, (bool Value, string? Stored)> s_overrides = [];

    public static bool GetBool(string key) =>
        s_overrides.TryGetValue(key, out var temporary) && temporary.Stored == ZorthPrefs.GetString(key, null) ? temporary.Value : ZorthPrefs.GetBool(key, Default(s_boolDefaults, key));

    /// <summary>Replaces an option's value until <see cref="EndOverride"/>, or until the player changes the option. Nothing is stored.</summary>
    public static void Override(string key, bool value) => s_overrides[key] = (value, ZorthPrefs.GetString(key, null));

    public static void EndOverride(string key) => s_overrides.Remove(key);

    public static float GetFloat(string key) => ZorthPrefs.GetFloat(key, Default(s_floatDefaults, key));

    private static T? Default<T>(Dictionary<string, T> defaults, string key)
    {
        if (!defaults.TryGetValue(key, out var value))
            Log.Error("ZorthOptions key missing: " + key);
        return value;
    }

    /// <summary>Replaces the defaults by those that the server's configuration has.</summary>
    public static void LoadDefaults(IEnumerable<ConfigRow> configuration)
    {
        foreach (var row in configuration)
        {
            if (!row.Key.StartsWith(ConfigRow.OptionDefault, StringComparison.Ordinal))
                continue;
            var option = row.Key[ConfigRow.OptionDefault.Length..];
            if (row.U32Val is { } whole)
                SetBool(option, whole != 0);
            else if (row.FloatVal is { } number)
                SetFloat(option, number);
        }
    }

    /// <summary>Replaces the default, not what the player chose.</summary>
    public static void SetBool(string key, bool value) => SetDefault(s_boolDefaults, key, value);

    /// <summary>Replaces the default, not what the player chose.</summary>
    public static void SetFloat(string key, float value) => SetDefault(s_floatDefaults, key, value);

    private static void SetDefault<T>(Dictionary<string, T> defaults, string key, T value)
    {
        defaults[key] = value;
        Log.Info(FormattableString.Invariant($"(default/config){key} = {value}"));
    }

    public static IReadOnlyCollection<string> GetBoolKeys() => s_boolDefaults.Keys;
}
