/*
 * Turns battle messages into sound and music events. OnStart subscribes one handler to each
 * message type, and the handlers share a little state: the buffs on the player, the last capture
 * scores, the team whose capture sound was started, and whether the result music has been chosen.
 * That music can start from two places, OnShipDeath or the BATTLE_END state, and
 * m_battleEndMusicPlaying keeps the second from repeating it. Who won is worked out from
 * PlayedMap, ArenaController and InstanceController when it is needed.
 */
using System.Collections;
using Zorth.Client.Audio;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Tables;
using BuffType = Zorth.Data.PerksBuffType.BuffType;

namespace Zorth.Client.Battle.Sound;

/// <summary>Plays sounds for the server's messages about the battle, and changes the phases of the music.</summary>
public sealed class CombatAudioEventController : Behaviour
{
    /// <summary>
    /// The last score by team index. A team stays here only while the server's messages list it.
    /// </summary>
    private readonly Dictionary<uint, uint> m_captureScores = [];
    private readonly List<uint> m_progressingTeams = [];
    private readonly List<uint> m_teamsStoppedCapturing = [];
    /// <summary>
    /// The buff type by the id of the buff, for buffs on the player only. Several ids can have the
    /// same type.
    /// </summary>
    private readonly Dictionary<uint, BuffType> m_playerBuffs = [];
    private bool m_battleEndMusicPlaying;
    /// <summary>
    /// The team whose capturing sound was started last; null when none is under way.
    /// </summary>
    private uint? m_teamIndexCapturing;

    private static AudioSettings? Settings => AudioSettings.Instance;

    protected override void OnStart()
    {
        this.Listen<ArenaState>(OnArenaState);
        this.Listen<ShipDeath>(OnShipDeath);
        this.Listen<HealthChange>(OnHealthChange);
        this.Listen<NewBuff>(OnNewBuff);
        this.Listen<BuffEnded>(OnBuffEnded);
        this.Listen<CaptureState>(OnCaptureState);
    }

    protected override void OnDestroy()
    {
        // Leaving in the middle of a capture must also end its sound.
        if (m_teamIndexCapturing != null)
            AudioPlayerWrapper.PostEvent(Settings?.CapturingResetEvent);
        AudioPlayerWrapper.PostEvent("stopSFX", SoundAction.StopAll);
        // There was no message about the end if the player left early.
        AudioAnalytics.AnnounceBattle(false);
    }

    private void OnArenaState(ArenaState msg)
    {
        switch (msg.state)
        {
            case ArenaState.State.PRE_BATTLE:
                // A new battle may play its result music again.
                m_battleEndMusicPlaying = false;
                break;
            case ArenaState.State.BATTLE:
                AudioAnalytics.AnnounceBattle(true);
                break;
            case ArenaState.State.BATTLE_END:
                AudioAnalytics.AnnounceBattle(false);
                StopCapturing();
                // The music may have started already, when the last ship of a team was sunk.
                if (!m_battleEndMusicPlaying)
                    StartRoutine(PlayBattleEndMusic());
                break;
            case ArenaState.State.POST_BATTLE:
                StopCapturing();
                break;
        }
    }

    private static void StopCapturing()
    {
        AudioPlayerWrapper.PostEvent(Settings?.EnemyCapturingEvent, SoundAction.StopAll);
        AudioPlayerWrapper.PostEvent(Settings?.FriendlyCapturingEvent, SoundAction.StopAll);
    }

    private IEnumerator PlayBattleEndMusic()
    {
        // Set before the wait, so that another BATTLE_END during the wait finds it set.
        m_battleEndMusicPlaying = true;
        // IsDefeat runs only after the wait, so a result that arrives later in the same frame
        // still counts.
        yield return Wait.EndOfFrame;
        AudioPlayerWrapper.PostEvent(IsDefeat() ? "music/result_no_victory" : "music/result_victory");
    }

    /// <summary>Whether the battle was lost: by the server's result if it has arrived, otherwise by capture, score or ships. For a spectator the watched player's team counts.</summary>
    private static bool IsDefeat()
    {
        // Any outcome other than VICTORY counts as a defeat.
        if (ArenaController.Instance?.ArenaResult is { } result)
            return ArenaController.OutcomeOf(result) != ArenaResult.Result.VICTORY;
        if (WinnerByCapture is { } winner)
            return winner != PlayedMap.PlayerTeam;
        if (PlayedMap.ArenaInfo is { } info && info.arena_rules.GuessGameMode() == ArenaRulesExtensions.GameMode.TEAM_DEATHMATCH)
        {
            var own = info.teams.ElementAtOrDefault((int)PlayedMap.PlayerTeam)?.score ?? 0;
            var enemy = info.teams.ElementAtOrDefault((int)PlayedMap.EnemyTeam)?.score ?? 0;
            // A tie counts as a defeat: 3 to 3 gives true. A team without an entry has the score
            // 0.
            return own <= enemy;
        }
        var (friendly, enemies) = GetShipsAlive();
        // As with scores, equal numbers of ships count as a defeat.
        return friendly <= enemies;
    }

    /// <summary>The team whose capture ended the match, if one did.</summary>
    private static uint? WinnerByCapture
    {
        get
        {
            if (ArenaController.Instance is not { } arena || !PlayedMap.ArenaRules.Capture())
                return null;
            var threshold = PlayedMap.ArenaRules.CaptureThreshold();
            // The player's team is checked first, so it is the winner if both have reached the
            // threshold. A threshold of 0 gives no winner.
            foreach (var team in (uint[])[PlayedMap.PlayerTeam, PlayedMap.EnemyTeam])
            {
                if (threshold > 0 && arena.GetCaptureProgress(team).Score >= threshold)
                    return team;
            }
            return null;
        }
    }

    private static (int Friendly, int Enemy) GetShipsAlive()
    {
        var (friendly, enemy) = (0, 0);
        foreach (var player in InstanceController.Instance?.Players.Values.AsEnumerable() ?? [])
        {
            // A player without a ship, or with one at 0 hit points, isn't counted.
            if (player.ActiveBoat is not { HP: > 0 })
                continue;
            if (player.Team == PlayedMap.PlayerTeam)
                friendly++;
            else
                enemy++;
        }
        return (friendly, enemy);
    }

    private void OnShipDeath(ShipDeath msg)
    {
        var (friendly, enemies) = GetShipsAlive();
        // A burn sound may still be playing on the player's ship, and its end event is posted on
        // that ship's object.
        if (InstanceController.Instance?.CurrentPlayerBoat is { } own && own.ObjectId == msg.ship_id)
            AudioPlayerWrapper.PostEvent(Settings?.PlayerBurnEndEvent, own.Object);
        // This cue plays only when exactly six ships are left in both teams together. The result
        // isn't checked then.
        if (friendly + enemies == 6)
        {
            AudioPlayerWrapper.PostEvent("music/battle_death");
            return;
        }
        // Not in a free-for-all battle, which goes on after the player's ship was sunk.
        if (m_battleEndMusicPlaying || PlayedMap.ArenaRules.MatchType() == Data.MatchType.Type.FFA
            || PlayedMap.ArenaRules.GuessGameMode() != ArenaRulesExtensions.GameMode.TEAM_ELIMINATION || friendly > 0 && enemies > 0)
            return;
        // Here the mode is team elimination and at least one side has no ships left.
        AudioPlayerWrapper.PostEvent(enemies == 0 ? "music/result_victory" : "music/result_no_victory");
        // Keeps OnArenaState from starting the result music a second time when BATTLE_END arrives.
        m_battleEndMusicPlaying = true;
    }

    private void OnHealthChange(HealthChange msg)
    {
        // Only losses of hit points have sounds, so repairs and changes of 0 end here. If there is
        // no ArenaController, the sounds still play.
        if (msg.amount >= 0 || Settings is not { } settings || InstanceController.Instance?.Boats.GetValueOrDefault(msg.object_id) is not { } ship
            || ArenaController.Instance is { IsBattleState: false })
            return;
        var hp = ship.Player.HP;
        var damage = -msg.amount;
        // Both thresholds are shares of the hit points. With 0.05 and 0.25 and 1000 hit points, a
        // loss of 40 is silent, 100 is small and 250 is big.
        if (damage <= settings.MinDamageThreshold * hp)
            return;
        var isSmall = damage < settings.BigDamageThreshold * hp;
        // A hit is the player's own if the player caused it or if it struck the player's ship.
        var isOwn = msg.source_playerSpecified && msg.source_player == PlayedMap.PlayerID || ship.Player.ID == PlayedMap.PlayerID;
        // Hits between other players have quieter sounds, so that those that concern the player stand out.
        AudioPlayerWrapper.PostEvent(isOwn ? isSmall ? settings.SmallDamageEvent : settings.BigDamageEvent : isSmall ? "othersSmallDamage" : "othersBigDamage", ship.Object);
        AudioPlayerWrapper.PostEvent(isSmall ? "music/battle_small_damage" : "music/battle_big_damage");
        // Damage without a known source gets the sounds above, but no hit confirmation.
        if (!msg.source_playerSpecified)
            return;
        // These sounds are played without a position, so that they don't get quieter with the distance.
        if (msg.source_player == PlayedMap.PlayerID && ship.Object.Active)
            AudioPlayerWrapper.PostEvent(settings.EnemyHitEvent);
        else if (ship.Player.ID == PlayedMap.PlayerID)
            AudioPlayerWrapper.PostEvent(settings.PlayerHitEvent);
    }

    /// <summary>
    /// Gives the start and end event of a buff and the object to play them on. Types that aren't
    /// listed give three nulls.
    /// </summary>
    private static (string? Start, string? End, SceneObject? On) SoundsOf(BuffType type) => type switch
    {
        BuffType.SPEED_DOWN => (Settings?.PlayerFreezeStartEvent, Settings?.PlayerFreezeEndEvent, null),
        BuffType.HEALTH_DOWN => (Settings?.PlayerBurnStartEvent, Settings?.PlayerBurnEndEvent, InstanceController.Instance?.CurrentPlayerBoat?.Object),
        BuffType.STUN => (Settings?.PlayerStunStartEvent, Settings?.PlayerStunEndEvent, null),
        _ => default,
    };

    private int GetNumberOfActiveBuffs(BuffType type) => m_playerBuffs.Values.Count(t => t == type);

    private void OnNewBuff(NewBuff msg)
    {
        if (msg.target_player != PlayedMap.PlayerID || BuffOf(msg.effect_id) is not { } type)
            return;
        m_playerBuffs.TryAdd(msg.id, type);
        // Buffs of one type share one sound, so only the first starts it. With two burns on the
        // player, the second adds nothing, and OnBuffEnded waits for both to end.
        if (GetNumberOfActiveBuffs(type) == 1)
            AudioPlayerWrapper.PostEvent(SoundsOf(type).Start, SoundsOf(type).On);
    }

    /// <summary>
    /// Null if the effect or its perk has no row, or if the effect gives no buff. OnNewBuff then
    /// ignores the message.
    /// </summary>
    private static BuffType? BuffOf(uint effect) => EffectRow.Get(effect)?.BuffPerk is { } perk ? EffectPerksRow.Get(perk)?.BuffType : null;

    private void OnBuffEnded(BuffEnded msg)
    {
        // Remove fails for buffs on other players, as their ids were not stored.
        if (m_playerBuffs.Remove(msg.id, out var type) && GetNumberOfActiveBuffs(type) == 0)
            AudioPlayerWrapper.PostEvent(SoundsOf(type).End, SoundsOf(type).On);
    }

    /// <summary>
    /// Compares the new scores with the stored ones to find out which teams gain, then starts,
    /// keeps, resets or stops the capturing sound. From a score of 3, a 5 starts the sound, another
    /// 5 stops it, and a 1 or a message without scores resets it.
    /// </summary>
    private void OnCaptureState(CaptureState state)
    {
        m_progressingTeams.Clear();
        foreach (var score in state.scores)
        {
            var team = score.team_index;
            // A team that wasn't stored counts as 0, so its first score above 0 is progress.
            if (score.score > m_captureScores.GetValueOrDefault(team))
                m_progressingTeams.Add(team);
            m_captureScores[team] = score.score;
        }
        m_teamsStoppedCapturing.Clear();
        // These teams had a score before and are missing from this message. They are collected
        // first, so that the dictionary doesn't change while its keys are read.
        m_teamsStoppedCapturing.AddRange(m_captureScores.Keys.Where(team => state.scores.All(s => s.team_index != team)));
        foreach (var team in m_teamsStoppedCapturing)
            m_captureScores.Remove(team);
        // True only for the message in which the last stored team disappears, not for later empty
        // ones.
        var allStopped = m_teamsStoppedCapturing.Count > 0 && m_captureScores.Count == 0;
        var lowScore = m_teamIndexCapturing is { } capturing && m_captureScores.TryGetValue(capturing, out var left) && left < 2;
        if (m_progressingTeams.Count > 0 && WinnerByCapture == null)
        {
            // The sound for this team was started already and must not start again with each new
            // score.
            if (m_teamIndexCapturing is { } team && m_progressingTeams.Contains(team))
                return;
            // If both teams gain, the player's team has precedence.
            m_teamIndexCapturing = m_progressingTeams.Contains(PlayedMap.PlayerTeam) ? PlayedMap.PlayerTeam : m_progressingTeams[0];
            AudioPlayerWrapper.PostEvent(m_teamIndexCapturing == PlayedMap.PlayerTeam ? Settings?.FriendlyCapturingEvent : Settings?.EnemyCapturingEvent);
            return;
        }
        // There is no sound to end. If all scores have just gone, the reset event is posted even
        // so.
        if (m_teamIndexCapturing == null && !allStopped)
            return;
        if (allStopped || lowScore)
            AudioPlayerWrapper.PostEvent(Settings?.CapturingResetEvent);
        else
            StopCapturing();
        m_teamIndexCapturing = null;
    }
}
