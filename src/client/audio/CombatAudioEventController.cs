/*
 * Listens to battle messages from the server and posts sound events for damage, buffs, capturing
 * and the end of battle. The events whose names start with "music/" are ones BeatPlayer handles,
 * so this class decides when the music moves on but not which piece plays. Two paths can announce
 * the result, a ship's death and the arena's change to BATTLE_END, and they share a flag so that
 * the second stays silent. Buffs and capture scores are remembered between messages, because their
 * sounds depend on what changed.
 */
using System.Collections;
using Zorth.Battle;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Net;
using Zorth.Proto;
using Zorth.Tables;
using BuffType = Zorth.Data.PerksBuffType.BuffType;

namespace Zorth.Audio;

/// <summary>Turns what the server says of the battle into sounds, and drives the music's phases.</summary>
public sealed class CombatAudioEventController : Behaviour
{
    /// <summary>
    /// The last score received for each team; a team that is absent from the newest message is
    /// removed.
    /// </summary>
    private readonly Dictionary<int, uint> m_captureScores = [];
    /// <summary>
    /// Refilled by each capture message, like the list below; neither carries anything over to the
    /// next one.
    /// </summary>
    private readonly List<int> m_progressingTeams = [];
    private readonly List<int> m_teamsStoppedCapturing = [];
    /// <summary>
    /// Only buffs of the own player, keyed by buff ID, so that several of one type can run at once.
    /// </summary>
    private readonly Dictionary<uint, BuffType> m_playerBuffs = [];
    /// <summary>
    /// True from the moment a result is announced until the next PRE_BATTLE.
    /// </summary>
    private bool m_battleEndMusicPlaying;
    /// <summary>
    /// The team whose capture sound was started last, or -1 if there is none to end.
    /// </summary>
    private int m_teamIndexCapturing = -1;

    private static AudioSettings? Settings => AudioSettings.Instance;

    protected override void OnStart()
    {
        RealtimeConnection.AddListener<ArenaState>(OnArenaState);
        RealtimeConnection.AddListener<ShipDeath>(OnShipDeath);
        RealtimeConnection.AddListener<HealthChange>(OnHealthChange);
        RealtimeConnection.AddListener<NewBuff>(OnNewBuff);
        RealtimeConnection.AddListener<BuffEnded>(OnBuffEnded);
        RealtimeConnection.AddListener<CaptureState>(OnCaptureState);
    }

    protected override void OnDestroy()
    {
        if (m_teamIndexCapturing >= 0)
            AudioPlayerWrapper.PostEvent(Settings?.CapturingResetEvent, SimpleCamera.Instance?.Object);
        AudioPlayerWrapper.PostEvent("stopSFX", SoundAction.StopAll);
        RealtimeConnection.RemoveListenersForTarget(this);
    }

    private void OnArenaState(ArenaState msg)
    {
        switch (msg.state)
        {
            case ArenaState.State.PRE_BATTLE:
                m_battleEndMusicPlaying = false;
                break;
            case ArenaState.State.BATTLE:
                AudioAnalytics.AnnounceBattle(true);
                break;
            case ArenaState.State.BATTLE_END:
                AudioAnalytics.AnnounceBattle(false);
                StopCapturing();
                // In a team elimination, OnShipDeath may have announced the result already.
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
        // Set before the wait, so that another BATTLE_END in the meantime can't start a second
        // routine. The outcome is read only after the wait and thus includes changes made earlier
        // in the frame.
        m_battleEndMusicPlaying = true;
        yield return Wait.EndOfFrame;
        AudioPlayerWrapper.PostEvent(IsDefeat() ? "music/result_no_victory" : "music/result_victory");
    }

    /// <summary>
    /// Tries the most specific evidence first: a finished capture, then the score in a team
    /// deathmatch, then the ships left. A tie in score or ships counts as defeat, and a team
    /// missing from the arena info has score 0.
    /// </summary>
    private static bool IsDefeat()
    {
        if (CaptureProgress.Instance is { EndedByCapture: true } capture)
            return capture.IsEnemyCapturing;
        if (InstanceController.ArenaInfo is { } info && ArenaRulesExtensions.GuessGameMode(info.rules) == GameMode.Mode.TEAM_DEATHMATCH)
        {
            var own = info.teams.ElementAtOrDefault(InstanceController.PlayerTeam)?.score ?? 0;
            var enemy = info.teams.ElementAtOrDefault(InstanceController.EnemyTeam)?.score ?? 0;
            return own <= enemy;
        }
        var (friendly, enemies) = GetShipsAlive();
        return friendly <= enemies;
    }

    private static (int Friendly, int Enemy) GetShipsAlive()
    {
        var (friendly, enemy) = (0, 0);
        foreach (var player in InstanceController.Players)
        {
            if (player.ActiveShip == null || !(player.HP > 0))
                continue;
            if (player.Team == InstanceController.PlayerTeam)
                friendly++;
            else
                enemy++;
        }
        return (friendly, enemy);
    }

    private void OnShipDeath(ShipDeath msg)
    {
        var (friendly, enemies) = GetShipsAlive();
        if (InstanceController.CurrentPlayerBoat is { } own && own.ID == msg.ship_id)
            AudioPlayerWrapper.PostEvent(Settings?.PlayerBurnEndEvent, own.Object);
        // Only a total of exactly six matters: 4 against 2 posts the event, 4 against 1 doesn't.
        if (friendly + enemies == 6)
        {
            AudioPlayerWrapper.PostEvent("music/battle_death");
            return;
        }
        // Goes on only in a team elimination in which one side has no ship left.
        if (ArenaRulesExtensions.GuessGameMode(InstanceController.ArenaInfo?.rules) != GameMode.Mode.TEAM_ELIMINATION || friendly > 0 && enemies > 0)
            return;
        AudioPlayerWrapper.PostEvent(enemies == 0 ? "music/result_victory" : "music/result_no_victory");
        m_battleEndMusicPlaying = true;
    }

    private void OnHealthChange(HealthChange msg)
    {
        if (msg.amount >= 0 || Settings is not { } settings || InstanceController.GetBoat(msg.object_id) is not { } ship || ArenaController.Instance is { IsBattle: false })
            return;
        var hp = InstanceController.GetPlayer(ship.PlayerID)?.HP ?? 0;
        var damage = -msg.amount;
        // Both thresholds are fractions of the player's HP. With 0.25 and 0.5 at 1000 HP, damage
        // of 250 is silent, 251 to 499 is small and 500 is big.
        if (damage <= settings.MinDamageThreshold * hp)
            return;
        var isSmall = damage < settings.BigDamageThreshold * hp;
        AudioPlayerWrapper.PostEvent(isSmall ? settings.SmallDamageEvent : settings.BigDamageEvent, ship.Object);
        AudioPlayerWrapper.PostEvent(isSmall ? "music/battle_small_damage" : "music/battle_big_damage");
        if (!msg.source_playerSpecified)
            return;
        if (msg.source_player == InstanceController.PlayerID && ship.Object.Active)
            AudioPlayerWrapper.PostEvent(settings.EnemyHitEvent, Object);
        else if (ship.PlayerID == InstanceController.PlayerID)
            AudioPlayerWrapper.PostEvent(settings.PlayerHitEvent, Object);
    }

    private static (string? Start, string? End, SceneObject? On) SoundsOf(BuffType type) => type switch
    {
        BuffType.SPEED_DOWN => (Settings?.PlayerFreezeStartEvent, Settings?.PlayerFreezeEndEvent, null),
        BuffType.HEALTH_DOWN => (Settings?.PlayerBurnStartEvent, Settings?.PlayerBurnEndEvent, InstanceController.CurrentPlayerBoat?.Object),
        BuffType.STUN => (Settings?.PlayerStunStartEvent, Settings?.PlayerStunEndEvent, null),
        _ => default,
    };

    private int GetNumberOfActiveBuffs(BuffType type) => m_playerBuffs.Values.Count(t => t == type);

    private void OnNewBuff(NewBuff msg)
    {
        if (msg.target_player != InstanceController.PlayerID || EffectPerksRow.Get(EffectRow.Get(msg.effect_id)?.BuffPerk)?.BuffType is not { } type)
            return;
        m_playerBuffs.TryAdd(msg.id, type);
        // The buff is counted after it was added, so only the first of its type starts the sound.
        // With two burns, the second starts nothing, and only the end of the last one posts the
        // end event.
        if (GetNumberOfActiveBuffs(type) == 1)
            AudioPlayerWrapper.PostEvent(SoundsOf(type).Start, SoundsOf(type).On);
    }

    private void OnBuffEnded(BuffEnded msg)
    {
        // Buffs of other players were never stored, so Remove fails for them and nothing is
        // posted.
        if (m_playerBuffs.Remove(msg.id, out var type) && GetNumberOfActiveBuffs(type) == 0)
            AudioPlayerWrapper.PostEvent(SoundsOf(type).End, SoundsOf(type).On);
    }

    private void OnCaptureState(CaptureState state)
    {
        m_progressingTeams.Clear();
        foreach (var score in state.scores)
        {
            var team = (int)score.team_index;
            // A team without a stored score counts as 0, so a first score of 0 is no progress.
            if (score.score > m_captureScores.GetValueOrDefault(team))
                m_progressingTeams.Add(team);
            m_captureScores[team] = (uint)score.score;
        }
        m_teamsStoppedCapturing.Clear();
        // Collected in a list first, so that the dictionary isn't changed while its keys are
        // enumerated.
        m_teamsStoppedCapturing.AddRange(m_captureScores.Keys.Where(team => state.scores.All(s => (int)s.team_index != team)));
        foreach (var team in m_teamsStoppedCapturing)
            m_captureScores.Remove(team);
        // True only for the message that removes the last team; further empty messages find
        // nothing to remove.
        var allStopped = m_teamsStoppedCapturing.Count > 0 && m_captureScores.Count == 0;
        var lowScore = m_captureScores.TryGetValue(m_teamIndexCapturing, out var left) && left < 2;
        var camera = SimpleCamera.Instance?.Object;
        if (m_progressingTeams.Count > 0 && CaptureProgress.Instance is not { EndedByCapture: true })
        {
            // The sound for this team has begun already and isn't started again.
            if (m_progressingTeams.Contains(m_teamIndexCapturing))
                return;
            // If both teams progress, the own team's sound wins.
            m_teamIndexCapturing = m_progressingTeams.Contains(InstanceController.PlayerTeam) ? InstanceController.PlayerTeam : m_progressingTeams[0];
            AudioPlayerWrapper.PostEvent(m_teamIndexCapturing == InstanceController.PlayerTeam ? Settings?.FriendlyCapturingEvent : Settings?.EnemyCapturingEvent, camera);
            return;
        }
        if (m_teamIndexCapturing < 0 && !allStopped)
            return;
        // Reached when no score rises or the capture is complete. A score that goes from 40 to 40
        // just stops the sounds, and a later 41 starts one again; a fall to 1 or 0, or the last
        // team's disappearance, posts the reset event instead.
        if (allStopped || lowScore)
            AudioPlayerWrapper.PostEvent(Settings?.CapturingResetEvent, camera);
        else
            StopCapturing();
        m_teamIndexCapturing = -1;
    }
}
