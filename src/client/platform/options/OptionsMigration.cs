/*
 * Brings stored preferences up to the current key names, then lays the account's A/B tests over
 * them. MigrateOptions is the entry point: it runs, in ascending order, each step above the stored
 * version, records the new version and saves. Only then does it pass the groups to
 * ApplyABTestDefaults, so a test's preference can overwrite a value that was just migrated.
 * Preferences go to ZorthPrefs, while configuration values and captain unlocks change the
 * StaticData tables in memory.
 */
using System.Globalization;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Platform;

/// <summary>
/// Converts preferences that an older version stored, then applies the preferences and settings of the A/B tests
/// that the account is in.
/// </summary>
public static class OptionsMigration
{
    /// <summary>
    /// Must equal the highest version in s_migrators. If a step 5 were added while this stayed 4,
    /// installations that already store 4 would never run it.
    /// </summary>
    public const int CurrentOptionsVersion = 4;

    private const string VersionKey = "OptionsVersion";

    /// <summary>
    /// Must stay in ascending order, because steps build on each other: Migrate_0_to_1 can write
    /// TutorialEnded, which Migrate_2_to_3 deletes.
    /// </summary>
    private static readonly (int Version, Action Migrate)[] s_migrators =
    [
        (1, Migrate_0_to_1),
        (2, Migrate_1_to_2),
        (3, Migrate_2_to_3),
        (4, Migrate_3_to_4),
    ];

    public static void MigrateOptions(ABTestGroups? groups)
    {
        // An installation without the key counts as version 0 and runs all the steps, so each step
        // has to cope with old keys that aren't there.
        var stored = ZorthPrefs.GetInt(VersionKey, 0);
        if (stored != CurrentOptionsVersion)
        {
            foreach (var (version, migrate) in s_migrators)
            {
                // With 2 stored, steps 1 and 2 are passed over, and 3 and 4 run.
                if (version <= stored)
                    continue;
                Log.Info("Migrating options to version: " + version);
                migrate();
            }
            // Written only after the loop, so an exception in a step leaves the old version number
            // in place.
            ZorthPrefs.SetInt(VersionKey, CurrentOptionsVersion);
            ZorthPrefs.Save();
        }
        // Runs whether or not anything was migrated; null groups leave the preferences and tables
        // as they are.
        if (groups != null)
            ApplyABTestDefaults(groups);
    }

    private static void Migrate_0_to_1()
    {
        // Only the presence of the key counts, not its value. Both outcomes are stored, so for
        // this option the stored value takes precedence over the default in ZorthOptions.
        var played = ZorthPrefs.HasKey("HasBattles");
        ZorthPrefs.SetBool("controls.sticky_throttle", played);
        if (!played)
            return;
        ZorthPrefs.SetInt("TutorialEnded", 1);
        ZorthPrefs.DeleteKey("HasBattles");
    }

    /// <summary>
    /// Moves the last seen guild message to the chat keys. Both numbers are stored as text, as the
    /// address doesn't fit in an int.
    /// </summary>
    private static void Migrate_1_to_2()
    {
        const string group = "latest_seen_guild_message_sequence_guildid";
        const string sequence = "latest_seen_guild_message_sequence";
        // Without a guild id no address can be built, so nothing is written or deleted.
        if (!ZorthPrefs.HasKey(group))
            return;
        ZorthPrefs.SetString("chats.guild.sequence", ZorthPrefs.GetInt(sequence, 0).ToString(CultureInfo.InvariantCulture));
        // The address of a guild's chat: the kind, 3, above the 48 bits of the id.
        var address = 3UL << 48 | unchecked((uint)ZorthPrefs.GetInt(group, 0));
        // Guild id 5 gives 844424930131973, which is 3 * 2^48 + 5. The cast to uint keeps a
        // negative id within the low 32 bits; sign extension would overwrite the kind above them.
        ZorthPrefs.SetString("chats.guild.groupid", address.ToString(CultureInfo.InvariantCulture));
        ZorthPrefs.DeleteKey(group);
        ZorthPrefs.DeleteKey(sequence);
    }

    private static void Migrate_2_to_3() => ZorthPrefs.DeleteKey("TutorialEnded");

    private static void Migrate_3_to_4()
    {
        // The first three old keys have the opposite meaning of the new ones, hence the inversion:
        // MuteMusic = 1 becomes audio.music_enabled = 0.
        MigrateBool("controls.sticky_targets", "controls.auto_select_targets", true);
        MigrateBool("MuteMusic", "audio.music_enabled", true);
        MigrateBool("MuteEffects", "audio.effects_enabled", true);
        MigrateFloat("MusicVolume", "audio.music_volume");
        MigrateFloat("EffectsVolume", "audio.effects_volume");
    }

    /// <summary>
    /// Moves a flag to a new key, overwriting what is there. If the old key is missing, the new one
    /// is left alone, so its default still applies. The two names must differ, because the old key
    /// is deleted last.
    /// </summary>
    public static void MigrateBool(string oldName, string newName, bool invert)
    {
        if (!ZorthPrefs.HasKey(oldName))
            return;
        var value = ZorthPrefs.GetInt(oldName, 0);
        // Inverting turns 0 into 1 and any other number into 0; without inversion the number is
        // copied unchanged.
        ZorthPrefs.SetInt(newName, !invert ? value : value == 0 ? 1 : 0);
        ZorthPrefs.DeleteKey(oldName);
    }

    public static void MigrateFloat(string oldName, string newName)
    {
        if (!ZorthPrefs.HasKey(oldName))
            return;
        ZorthPrefs.SetFloat(newName, ZorthPrefs.GetFloat(oldName, 0));
        ZorthPrefs.DeleteKey(oldName);
    }

    public static void MigrateInt(string oldName, string newName)
    {
        if (!ZorthPrefs.HasKey(oldName))
            return;
        ZorthPrefs.SetInt(newName, ZorthPrefs.GetInt(oldName, 0));
        ZorthPrefs.DeleteKey(oldName);
    }

    /// <summary>Applies what the groups of A/B tests change: preferences only when the account has just joined a group, settings and unlocks at each login.</summary>
    public static void ApplyABTestDefaults(ABTestGroups groups)
    {
        foreach (var group in groups.abtest_groups)
        {
            // The cohort's number is a character code: 65 is cohort A.
            var cohort = (char)(ushort)group.cohort_id;
            Log.Info($"Applying preferences for AB test {group.test_id} cohort {cohort}");
            var key = FormattableString.Invariant($"abtest_{group.test_id}_cohort");
            // True at the first login in a test and also after a move to another cohort, since the
            // stored letter then differs. The new letter is stored at once, so the next login with
            // the same cohort leaves the preferences alone.
            var newlyAssigned = ZorthPrefs.GetString(key) != cohort.ToString();
            if (newlyAssigned)
                ZorthPrefs.SetString(key, cohort.ToString());
            foreach (var preference in group.preferences)
            {
                // Only once, so that the player's later change of the preference stays.
                if (preference.is_config)
                    SetConfig(preference);
                else if (newlyAssigned)
                    SetPref(preference);
            }
            // Unlocks change only table rows in memory and nothing of them is stored, so they
            // don't depend on newlyAssigned.
            foreach (var unlocks in UnlockRow.GetUnlocks(group.test_id, cohort))
                Unlock(unlocks);
        }
    }

    /// <summary>
    /// Adds a test's unlocks to the one captain row with the given level. The search goes through
    /// the whole table instead of stopping at the first match, so that a duplicate level is noticed
    /// before anything is changed.
    /// </summary>
    private static void Unlock(UnlockRow unlocks)
    {
        CaptainRow? found = null;
        foreach (var row in StaticData.Captain)
        {
            if (row.LevelID != unlocks.Level)
                continue;
            if (found != null)
            {
                Log.Error($"AB test {unlocks.TestID} cohort {unlocks.CohortID}: captain level {unlocks.Level} stands in the table twice; its unlocks are skipped");
                return;
            }
            found = row;
        }
        if (found == null)
        {
            Log.Error($"AB test {unlocks.TestID} cohort {unlocks.CohortID}: there is no captain level {unlocks.Level}; its unlocks are skipped");
            return;
        }
        // New lists: rows without unlocks share one empty list.
        if (unlocks.Unlocks.Count > 0)
            found.Unlocks = [.. found.Unlocks, .. unlocks.Unlocks];
        if (unlocks.ClientUnlocks.Count > 0)
            found.ClientUnlocks = [.. found.ClientUnlocks, .. unlocks.ClientUnlocks];
    }

    /// <summary>
    /// Stores the first value that is specified, in the order integer, float, string, boolean. If
    /// both an integer and a boolean are specified, only the integer is written; if none is,
    /// nothing happens.
    /// </summary>
    public static void SetPref(ABCohortPreference pref)
    {
        if (pref.int_valueSpecified)
        {
            ZorthPrefs.SetInt(pref.key, pref.int_value);
            Log.Info($"preference {pref.key} (integer) = {pref.int_value}");
        }
        else if (pref.float_valueSpecified)
        {
            ZorthPrefs.SetFloat(pref.key, pref.float_value);
            Log.Info(FormattableString.Invariant($"preference {pref.key} (float) = {pref.float_value}"));
        }
        else if (pref.string_valueSpecified)
        {
            ZorthPrefs.SetString(pref.key, pref.string_value);
            Log.Info($"preference {pref.key} (string) = {pref.string_value}");
        }
        else if (pref.bool_valueSpecified)
        {
            ZorthPrefs.SetBool(pref.key, pref.bool_value);
            Log.Info($"preference {pref.key} (boolean) = {pref.bool_value}");
        }
    }

    /// <summary>
    /// Checks the values in the same order as SetPref, but writes a row of the configuration table.
    /// A boolean becomes 1 or 0, as the row has no field for it.
    /// </summary>
    public static void SetConfig(ABCohortPreference pref)
    {
        if (pref.int_valueSpecified)
        {
            // Keeps the bits of a negative number: -1 is stored as 4294967295.
            SetConfig(pref.key, unchecked((uint)pref.int_value), null, null);
            Log.Info($"config {pref.key} (integer) = {pref.int_value}");
        }
        else if (pref.float_valueSpecified)
        {
            SetConfig(pref.key, null, pref.float_value, null);
            Log.Info(FormattableString.Invariant($"config {pref.key} (float) = {pref.float_value}"));
        }
        else if (pref.string_valueSpecified)
        {
            SetConfig(pref.key, null, null, pref.string_value);
            Log.Info($"config {pref.key} (string) = {pref.string_value}");
        }
        else if (pref.bool_valueSpecified)
        {
            SetConfig(pref.key, pref.bool_value ? 1u : 0u, null, null);
            Log.Info($"config {pref.key} (boolean) = {pref.bool_value}");
        }
        else
        {
            // A preference without a value still replaces the row, leaving a key with three nulls.
            SetConfig(pref.key, null, null, null);
        }
    }

    /// <summary>Replaces a value of the server's configuration, or adds it. The defaults of options don't change with it.</summary>
    public static void SetConfig(string Key, uint? U32Val, float? FloatVal, string? StringVal)
    {
        // The row is replaced whole, so setting an integer also clears a float or string that the
        // key had before.
        var row = new ConfigRow { Key = Key, U32Val = U32Val, FloatVal = FloatVal, StringVal = StringVal };
        var at = StaticData.Config.Data.FindIndex(old => old.Key == Key);
        if (at >= 0)
            StaticData.Config[at] = row;
        else
            StaticData.Config.Data.Add(row);
    }
}
