/*
 * Holds the event names and damage limits that the template binds, and applies the player's sound
 * options to the music and effects groups. This class posts no events itself: other code reads a
 * name here and hands it to AudioPlayerWrapper, which needs this object to be alive. OnStart sets
 * volumes and mute states from the options and builds the array of star sounds. Later changes of
 * the mute state go through MuteMusic and MuteEffects, which share the rules in Mute.
 */
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Audio;

/// <summary>The names of the events that screens and battles post, and the player's volumes. The template sets the names.</summary>
public sealed class AudioSettings : SingletonPersistentBehaviour<AudioSettings>
{
    /// <summary>
    /// The bound names are plain strings that nothing here checks against the loaded sound events.
    /// The template fills these private fields, so renaming one may break its binding.
    /// </summary>
    [Bound] private string m_smallDamageEvent = "";
    [Bound] private string m_bigDamageEvent = "";
    [Bound] private string m_playerHitEvent = "";
    [Bound] private string m_enemyHitEvent = "";
    [Bound] private string m_playerBurnStartEvent = "";
    [Bound] private string m_playerBurnEndEvent = "";
    [Bound] private string m_playerFreezeStartEvent = "";
    [Bound] private string m_playerFreezeEndEvent = "";
    [Bound] private string m_playerStunStartEvent = "";
    [Bound] private string m_playerStunEndEvent = "";
    [Bound] private string m_weaponReloadEvent = "";
    [Bound] private string m_battleStartCountdownEvent = "";
    [Bound] private string m_battleStartEvent = "";
    [Bound] private string m_matchmakingCompleteEvent = "";
    [Bound] private string m_enemyCapturingEvent = "";
    [Bound] private string m_friendlyCapturingEvent = "";
    [Bound] private string m_capturingResetEvent = "";
    [Bound] private string m_menuOpenEvent = "";
    [Bound] private string m_menuCloseEvent = "";
    [Bound] private string m_buttonClickEvent = "";
    [Bound] private string m_iapDoneEvent = "";
    [Bound] private string m_addItemToShipEvent = "";
    [Bound] private string m_removeItemFromShipEvent = "";
    [Bound] private string m_crewTrainingStartEvent = "";
    [Bound] private string m_crewLevelupEvent = "";
    [Bound] private string m_addFuseEvent = "";
    /// <summary>
    /// The counter and the three stars have separate names. Only the stars are also gathered in
    /// ResultsStarsEvents.
    /// </summary>
    [Bound] private string m_resultsScoreCounterEvent = "";
    [Bound] private string m_resultsStar1Event = "";
    [Bound] private string m_resultsStar2Event = "";
    [Bound] private string m_resultsStar3Event = "";
    [Bound] private string m_resultsPearlsEvent = "";
    [Bound] private string m_boxOpenEvent = "";
    [Bound] private string m_calendarOpenEvent = "";
    [Bound] private string m_calendarClaimEvent = "";
    [Bound] private string m_raffleTurnEvent = "";
    [Bound] private string m_raffleMoveEvent = "";
    [Bound] private string m_raffleStopEvent = "";
    [Bound] private string m_addItemToCartEvent = "";
    [Bound] private string m_removeItemFromCartEvent = "";
    [Bound] private string m_crewTalentRespecEvent = "";
    [Bound] private string m_addPerkEvent = "";
    [Bound] private string m_removePerkEvent = "";
    [Bound] private string m_removeFuseEvent = "";

    /// <summary>Shares of the target's health: less damage than the first makes no sound, and more than the second sounds like a big hit.</summary>
    [Bound] private float m_minDamageThreshold = 0.01f;
    /// <summary>
    /// With these defaults, a target of 2000 health has its limits at 20 and 200, so damage of 100
    /// counts as small. The template may bind other values.
    /// </summary>
    [Bound] private float m_bigDamageThreshold = 0.1f;

    /// <summary>
    /// This property and the other event names pass straight through to their bound fields. A new
    /// name counts from the next read, and sounds already posted aren't touched.
    /// </summary>
    public string SmallDamageEvent
    {
        get => m_smallDamageEvent;
        set => m_smallDamageEvent = value;
    }

    public string BigDamageEvent
    {
        get => m_bigDamageEvent;
        set => m_bigDamageEvent = value;
    }

    public string PlayerHitEvent
    {
        get => m_playerHitEvent;
        set => m_playerHitEvent = value;
    }

    public string EnemyHitEvent
    {
        get => m_enemyHitEvent;
        set => m_enemyHitEvent = value;
    }

    /// <summary>
    /// The start and end names for burning, freezing and stunning are independent strings. Nothing
    /// here links them, so code that posts a start has to post the matching end itself.
    /// </summary>
    public string PlayerBurnStartEvent
    {
        get => m_playerBurnStartEvent;
        set => m_playerBurnStartEvent = value;
    }

    public string PlayerBurnEndEvent
    {
        get => m_playerBurnEndEvent;
        set => m_playerBurnEndEvent = value;
    }

    public string PlayerFreezeStartEvent
    {
        get => m_playerFreezeStartEvent;
        set => m_playerFreezeStartEvent = value;
    }

    public string PlayerFreezeEndEvent
    {
        get => m_playerFreezeEndEvent;
        set => m_playerFreezeEndEvent = value;
    }

    public string PlayerStunStartEvent
    {
        get => m_playerStunStartEvent;
        set => m_playerStunStartEvent = value;
    }

    public string PlayerStunEndEvent
    {
        get => m_playerStunEndEvent;
        set => m_playerStunEndEvent = value;
    }

    public string WeaponReloadEvent
    {
        get => m_weaponReloadEvent;
        set => m_weaponReloadEvent = value;
    }

    public string BattleStartCountdownEvent
    {
        get => m_battleStartCountdownEvent;
        set => m_battleStartCountdownEvent = value;
    }

    public string BattleStartEvent
    {
        get => m_battleStartEvent;
        set => m_battleStartEvent = value;
    }

    /// <summary>
    /// Begins with a small letter, unlike its neighbours; code that uses it depends on this exact
    /// spelling.
    /// </summary>
    public string matchmakingCompleteEvent
    {
        get => m_matchmakingCompleteEvent;
        set => m_matchmakingCompleteEvent = value;
    }

    public string EnemyCapturingEvent
    {
        get => m_enemyCapturingEvent;
        set => m_enemyCapturingEvent = value;
    }

    public string FriendlyCapturingEvent
    {
        get => m_friendlyCapturingEvent;
        set => m_friendlyCapturingEvent = value;
    }

    public string CapturingResetEvent
    {
        get => m_capturingResetEvent;
        set => m_capturingResetEvent = value;
    }

    public string MenuOpenEvent
    {
        get => m_menuOpenEvent;
        set => m_menuOpenEvent = value;
    }

    public string MenuCloseEvent
    {
        get => m_menuCloseEvent;
        set => m_menuCloseEvent = value;
    }

    public string ButtonClickEvent
    {
        get => m_buttonClickEvent;
        set => m_buttonClickEvent = value;
    }

    public string IAPDoneEvent
    {
        get => m_iapDoneEvent;
        set => m_iapDoneEvent = value;
    }

    public string AddItemToShipEvent
    {
        get => m_addItemToShipEvent;
        set => m_addItemToShipEvent = value;
    }

    public string RemoveItemFromShipEvent
    {
        get => m_removeItemFromShipEvent;
        set => m_removeItemFromShipEvent = value;
    }

    public string CrewTrainingStartEvent
    {
        get => m_crewTrainingStartEvent;
        set => m_crewTrainingStartEvent = value;
    }

    public string CrewLevelupEvent
    {
        get => m_crewLevelupEvent;
        set => m_crewLevelupEvent = value;
    }

    public string AddFuseEvent
    {
        get => m_addFuseEvent;
        set => m_addFuseEvent = value;
    }

    public string ResultsScoreCounterEvent
    {
        get => m_resultsScoreCounterEvent;
        set => m_resultsScoreCounterEvent = value;
    }

    /// <summary>
    /// OnStart copies the three star names into ResultsStarsEvents, this one at index 0. Setting a
    /// star property after that changes what the property returns but not the array, so code that
    /// reads the array still gets the old name.
    /// </summary>
    public string ResultsStar1Event
    {
        get => m_resultsStar1Event;
        set => m_resultsStar1Event = value;
    }

    public string ResultsStar2Event
    {
        get => m_resultsStar2Event;
        set => m_resultsStar2Event = value;
    }

    public string ResultsStar3Event
    {
        get => m_resultsStar3Event;
        set => m_resultsStar3Event = value;
    }

    public string ResultsPearlsEvent
    {
        get => m_resultsPearlsEvent;
        set => m_resultsPearlsEvent = value;
    }

    public string BoxOpenEvent
    {
        get => m_boxOpenEvent;
        set => m_boxOpenEvent = value;
    }

    public string CalendarOpenEvent
    {
        get => m_calendarOpenEvent;
        set => m_calendarOpenEvent = value;
    }

    public string CalendarClaimEvent
    {
        get => m_calendarClaimEvent;
        set => m_calendarClaimEvent = value;
    }

    public string RaffleTurnEvent
    {
        get => m_raffleTurnEvent;
        set => m_raffleTurnEvent = value;
    }

    public string RaffleMoveEvent
    {
        get => m_raffleMoveEvent;
        set => m_raffleMoveEvent = value;
    }

    public string RaffleStopEvent
    {
        get => m_raffleStopEvent;
        set => m_raffleStopEvent = value;
    }

    public string AddItemToCartEvent
    {
        get => m_addItemToCartEvent;
        set => m_addItemToCartEvent = value;
    }

    public string RemoveItemFromCartEvent
    {
        get => m_removeItemFromCartEvent;
        set => m_removeItemFromCartEvent = value;
    }

    public string CrewTalentRespecEvent
    {
        get => m_crewTalentRespecEvent;
        set => m_crewTalentRespecEvent = value;
    }

    public string AddPerkEvent
    {
        get => m_addPerkEvent;
        set => m_addPerkEvent = value;
    }

    public string RemovePerkEvent
    {
        get => m_removePerkEvent;
        set => m_removePerkEvent = value;
    }

    public string RemoveFuseEvent
    {
        get => m_removeFuseEvent;
        set => m_removeFuseEvent = value;
    }

    /// <summary>
    /// Neither threshold's setter clamps its value or compares it with the other. This one has to
    /// stay below BigDamageThreshold, or no damage is left that counts as small.
    /// </summary>
    public float MinDamageThreshold
    {
        get => m_minDamageThreshold;
        set => m_minDamageThreshold = value;
    }

    public float BigDamageThreshold
    {
        get => m_bigDamageThreshold;
        set => m_bigDamageThreshold = value;
    }

    /// <summary>The sounds for the steps of a count, such as the stars in a battle's results.</summary>
    public string[] ResultsStarsEvents { get; private set; } = ["", "", ""];

    /// <summary>Set after a victory, so that the harbour plays its festive music once.</summary>
    public bool PlayAfterVictoryMusicInHub { get; set; }

    /// <summary>
    /// Brings the sound groups in line with the saved options. If AudioManager isn't alive, the
    /// groups are left alone, but the star names are still gathered, since they need no loaded
    /// sounds.
    /// </summary>
    protected override void OnStart()
    {
        if (AudioManager.Instance.IsAlive())
        {
            // Options outside the range are pulled into it: a stored 1.5 plays at 1, and -0.2
            // becomes 0, which the check below then mutes.
            var music = Math.Clamp(ZorthOptions.GetFloat("audio.music_volume"), 0, 1);
            var effects = Math.Clamp(ZorthOptions.GetFloat("audio.effects_volume"), 0, 1);
            SoundEvents.Group(SoundEvents.MusicGroup).Volume = music;
            SoundEvents.Group(SoundEvents.EffectsGroup).Volume = effects;
            // A volume of 0.01 or less counts as silence, so a group is muted if its option is off
            // or its slider is practically at zero. With music enabled at 0.005, the group gets
            // that volume and is muted as well.
            MuteMusic(!ZorthOptions.GetBool("audio.music_enabled") || music <= 0.01f, ignoreEnabledStatus: false);
            MuteEffects(!ZorthOptions.GetBool("audio.effects_enabled") || effects <= 0.01f, ignoreEnabledStatus: false);
        }
        // Done here and not in a field initializer, because the initializer would run before the
        // template's names are bound.
        ResultsStarsEvents = [m_resultsStar1Event, m_resultsStar2Event, m_resultsStar3Event];
    }

    /// <summary>Mutes the music or unmutes it. Unmuting works only if the player's options allow music.</summary>
    /// <param name="ignoreEnabledStatus">Whether to unmute even if the option for music is off.</param>
    public void MuteMusic(bool muted, bool ignoreEnabledStatus) =>
        Mute(SoundEvents.MusicGroup, muted, ignoreEnabledStatus, "audio.music_enabled", "audio.music_volume");

    /// <summary>
    /// Follows the same rules as MuteMusic, but with the options for effects, so that either group
    /// can be silent while the other plays.
    /// </summary>
    public void MuteEffects(bool muted, bool ignoreEnabledStatus) =>
        Mute(SoundEvents.EffectsGroup, muted, ignoreEnabledStatus, "audio.effects_enabled", "audio.effects_volume");

    /// <summary>
    /// Serves both groups; the two option names must belong to the same group as the first
    /// argument, or one slider would decide about the other's sound.
    /// </summary>
    private static void Mute(string group, bool muted, bool ignoreEnabledStatus, string enabledOption, string volumeOption)
    {
        // A call that comes too early is dropped and not remembered. The state then comes from the
        // options, when OnStart runs with AudioManager alive.
        if (!AudioManager.Instance.IsAlive())
            return;
        // Muting works in every case, while unmuting needs a volume above 0.01 and either the
        // enabled option or ignoreEnabledStatus. With the option off and the volume at 0.5,
        // unmuting does nothing, unless ignoreEnabledStatus is true; at volume 0 even that doesn't
        // help. A refused unmute leaves the group's state as it was. The volume is read from the
        // options and not from the group, so a changed slider has to be stored there before this
        // call.
        if (muted || (ignoreEnabledStatus || ZorthOptions.GetBool(enabledOption)) && ZorthOptions.GetFloat(volumeOption) > 0.01f)
            SoundEvents.Group(group).Mute = muted;
    }
}
