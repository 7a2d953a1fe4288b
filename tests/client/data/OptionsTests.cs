/*
 * Checks what the client keeps in its preferences and what follows from it: old keys brought to
 * the current version, defaults handed out by an A/B test cohort, the drawing resolution, and the
 * language of the texts. The preferences are one static store, so the constructor and Dispose both
 * reopen it with null, and a case starts without the keys of the one before. A test first writes
 * the old state, through Store or ZorthPrefs, then runs the code and reads the result back from
 * the same store.
 */
using System.Globalization;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Tests;

public sealed class OptionsTests : IDisposable
{
    public OptionsTests() => Preferences.Open(null);

    public void Dispose() => Preferences.Open(null);

    /// <summary>
    /// Cuts at blanks and then at "=", so neither a key nor a value may hold one of these. The
    /// empty string gives no pairs, and the store stays empty.
    /// </summary>
    private static void Store(string values)
    {
        foreach (var pair in values.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            var parts = pair.Split('=');
            Preferences.Set(parts[0], parts[1]);
        }
    }

    /// <summary>
    /// Mute flags and sticky_targets turn round on the way: MuteMusic=1 becomes music_enabled=0.
    /// The guild id -1 returns as 4294967295, its unsigned 32-bit reading, in the low half of the
    /// group id. A store at version 4 or above keeps MuteMusic as it is, and a 9 is written back as
    /// 4.
    /// </summary>
    [Theory]
    [InlineData("", "OptionsVersion=4 controls.sticky_throttle=0")]
    [InlineData("HasBattles=1", "OptionsVersion=4 controls.sticky_throttle=1")]
    [InlineData("OptionsVersion=2 MuteMusic=1 MuteEffects=0 MusicVolume=0.5", "OptionsVersion=4 audio.effects_enabled=1 audio.music_enabled=0 audio.music_volume=0.5")]
    [InlineData("OptionsVersion=3 controls.sticky_targets=0", "OptionsVersion=4 controls.auto_select_targets=1")]
    [InlineData("OptionsVersion=1 latest_seen_guild_message_sequence_guildid=-1 latest_seen_guild_message_sequence=7",
        "OptionsVersion=4 chats.guild.groupid=844429225099263 chats.guild.sequence=7")]
    [InlineData("OptionsVersion=4 MuteMusic=1", "MuteMusic=1 OptionsVersion=4")]
    [InlineData("OptionsVersion=9 MuteMusic=1", "MuteMusic=1 OptionsVersion=4")]
    public void PreferencesOfOlderVersionsAreBroughtUpToDate(string before, string after)
    {
        Store(before);
        OptionsMigration.MigrateOptions(null);
        // The whole store is compared, so an old key left behind fails the case. Ordinal order
        // puts capitals first, which is why OptionsVersion stands before the dotted keys.
        Assert.Equal(after, string.Join(' ', Preferences.Keys.Order(StringComparer.Ordinal).Select(key => $"{key}={Preferences.GetString(key)}")));
    }

    [Fact]
    public void ACohortSetsPreferencesOnceAndTheConfigurationAlways()
    {
        StaticData.Load(name => name switch
        {
            "config" => "Key,U32Val\nLIMIT,1\n",
            "captain" => "LevelID,Unlocks\n1,\n2,\n",
            "unlocks" => "TestID,CohortID,Level,Unlocks\n7,A,9,GUILDS\n7,A,2,SKINS\n",
            _ => null,
        });
        // Both the test's number and the cohort's letter must match a row of the unlocks table for
        // that row to count.
        var group = new ABTestGroups.ABTestGroup { test_id = 7, cohort_id = 'A' };
        group.preferences.Add(new ABCohortPreference { key = "controls.copilot", bool_value = true });
        group.preferences.Add(new ABCohortPreference { key = "LIMIT", is_config = true, int_value = 5 });
        group.preferences.Add(new ABCohortPreference { key = "NEW", is_config = true, string_value = "x" });
        var groups = new ABTestGroups();
        groups.abtest_groups.Add(group);

        // Level 9 is missing from the captain table: that row is skipped, the others count.
        OptionsMigration.ApplyABTestDefaults(groups);
        Assert.True(ZorthPrefs.GetBool("controls.copilot"));
        Assert.Equal((5, "x"), (StaticData.GetConfigInt("LIMIT"), StaticData.GetConfigString("NEW")));
        // SKINS goes to the captain's level 2, as its row says; level 1 gains nothing.
        Assert.Equal(2, StaticData.GetUnlockLevel(Zorth.Data.Unlock.Bit.SKINS));
        Assert.Empty(StaticData.Captain[0].Unlocks);

        // The player's own choice outlives a second call for the same cohort. Moving to cohort B
        // counts as a new assignment, so the default is written over it again.
        ZorthPrefs.SetBool("controls.copilot", false);
        OptionsMigration.ApplyABTestDefaults(groups);
        Assert.False(ZorthPrefs.GetBool("controls.copilot"));
        group.cohort_id = 'B';
        OptionsMigration.ApplyABTestDefaults(groups);
        Assert.True(ZorthPrefs.GetBool("controls.copilot"));
    }

    [Fact]
    public void HalfResolutionIsAppliedOnceAndKept()
    {
        QualityOptions.Reset();
        var sizes = new List<(int, int)>();
        QualityOptions.SetResolution = (width, height) => sizes.Add((width, height));
        ZorthPrefs.SetInt("quality.half_resolution", 1);
        // Three requests make one change: the first Apply halves the size, while the second Apply
        // and setting true again find it already done. Halving is integer division, so an odd side
        // loses its remainder.
        QualityOptions.Apply();
        QualityOptions.Apply();
        QualityOptions.HalfResolution = true;
        var (fullWidth, fullHeight) = QualityOptions.NativeResolution;
        Assert.Equal([(fullWidth / 2, fullHeight / 2)], sizes);
        QualityOptions.HalfResolution = false;
        Assert.Equal((fullWidth, fullHeight), sizes[^1]);
        // The default of 5 tells a stored 0 from a key that is missing.
        Assert.Equal(0, ZorthPrefs.GetInt("quality.half_resolution", 5));
        QualityOptions.SetResolution = (_, _) => { };
    }

    /// <summary>
    /// Sets the system's language through the UI culture and loads the first file; the others are
    /// read only if the loader is asked for them. An unknown name yields a default tuple, whose
    /// text is null.
    /// </summary>
    private static Localization Texts(string system, string stored, params (string Name, string Text)[] files)
    {
        CultureInfo.CurrentUICulture = new CultureInfo(system);
        if (stored.Length > 0)
            ZorthPrefs.SetString("locale", stored);
        var texts = new Localization();
        texts.Load(files[0].Name, name => files.FirstOrDefault(file => file.Name == name).Text, false);
        return texts;
    }

    /// <summary>
    /// A language needs a column and a mark in the LANGUAGE_ENABLED row. German has texts but no
    /// mark and Hebrew has no column, so both end in English.
    /// </summary>
    [Theory]
    [InlineData("fi-FI", "", "fi")]
    [InlineData("fi-FI", "en", "en")]
    [InlineData("de-DE", "", "en")]
    [InlineData("he-IL", "", "en")]
    [InlineData("en-US", "de", "en")]
    [InlineData("en-US", "xx", "en")]
    public void TheLanguageIsTheStoredOneOrTheSystems(string system, string stored, string expected)
    {
        var texts = Texts(system, stored, ("main", "ID,Group,en,de,fi\nLANGUAGE_ENABLED,,1,,1\nHELLO,,Hello,Hallo,Hei\n"));
        Assert.Equal(expected, texts.Locale);
        Assert.Equal(expected == "fi" ? "Hei" : "Hello", texts.Get("HELLO"));
        // An unknown key answers with itself and null with null. German can still be asked for by
        // name, though it can't be chosen.
        Assert.Equal(("NONE", null, "Hallo"), (texts.Get("NONE"), texts.Get(null), texts.Get("HELLO", "de")));
        // Falling back to English does not overwrite the stored wish.
        Assert.Equal(stored, ZorthPrefs.GetString("locale"));
    }

    /// <summary>A build for the Chinese market asks neither the system nor the player, as long as it has the texts.</summary>
    [Theory]
    [InlineData("en,zh-CN", "zh-CN")]
    [InlineData("en,de", "en")]
    public void OneMarketHasOneLanguage(string languages, string expected)
    {
        // The flag is static, so it must be cleared even when an assertion fails. Stored and
        // system language are both German here, yet without a zh-CN column the result is English.
        Market.IsChina = true;
        try
        {
            Assert.Equal(expected, Texts("de-DE", "de", ("main", $"ID,Group,{languages}\nHELLO,,Hello,Hallo\n")).Locale);
            Assert.Equal("zh-CN", Localization.GetPreferredLocale());
        }
        finally
        {
            Market.IsChina = false;
        }
    }

    [Fact]
    public void PatchesAreLoadedOnceAndReplaceTexts()
    {
        // A row of the group PATCH names a further file. The two files name each other, so loading
        // would not end if a file could be loaded twice. A is in both files and therefore stands
        // twice in its group.
        var texts = Texts("en-US", "",
            ("main", "ID,Group,en,fi\nMORE,PATCH,extra,extra\nA,G,old,vanha\n"),
            ("extra", "ID,Group,en,fi\nMORE,PATCH,main,main\nA,G,new,uusi\nB,G,b,b\n"));
        Assert.Equal("new", texts.Get("A"));
        Assert.Equal(["A", "B", "A"], texts.GetGroup("G"));
        // SetLocale with true changes the language without storing it; assigning Locale stores it.
        texts.SetLocale("en", true);
        Assert.False(ZorthPrefs.HasKey("locale"));
        texts.Locale = "fi";
        Assert.Equal(("fi", "uusi"), (ZorthPrefs.GetString("locale"), texts.Get("A")));
    }
}
