using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Lets a member of the guild share a battle in its channel now and then. The battle is simulated, a little in each frame, so that its replay fits the score that is shown.</summary>
[HubOrder(HubStep.SharedBattles)]
public sealed class SharedBattles : Feature
{
    /// <summary>How many shared battles can still be watched.</summary>
    private const int MaxReplays = 4;

    /// <summary>How many frames of the battle are simulated in each frame of the server: a battle takes half a minute at most.</summary>
    private const int FramesPerStep = 8;

    /// <summary>The most minutes from one shared battle to the next.</summary>
    private const int MaxMinutes = 40;

    private (Match Match, ReplayRecording Replay, WorldCaptain Captain, uint MapId)? m_battle;
    private DateTimeOffset m_nextAt;

    /// <summary>The ids of the shared battles whose replays are kept, the oldest first.</summary>
    private List<string> Tags => Account.Get<SharedBattleState>().Tags;

    protected internal override void EnterHub() => m_nextAt = m_nextAt == default ? UtcNow.AddMinutes(Session.Random.Next(3, 7)) : m_nextAt;

    protected internal override void Step()
    {
        if (!Session.IsInHarbour || World.Guilds.PlayersGuild is not { } guild)
            return;
        if (m_battle is not var (match, replay, _, _))
        {
            if (HasCome(m_nextAt, TimeSpan.FromMinutes(MaxMinutes)))
                StartBattle(guild);
            return;
        }
        for (var i = 0; i < FramesPerStep; i++)
        {
            match.Step();
            replay.Step();
        }
        if (match.IsOver)
            ShareBattle(guild);
    }

    /// <summary>Begins to simulate a battle of a member who is in the harbour; it is shared once it is over.</summary>
    public void StartBattle(Guild guild)
    {
        m_nextAt = UtcNow.AddMinutes(Session.Random.Next(20, MaxMinutes));
        var candidates = guild.Members.Where(member => member.Activity == CaptainActivity.Harbour && !Get<Friends>().IsBlocked(member.Id)).ToList();
        if (candidates.Count == 0)
            return;
        var captain = candidates[Session.Random.Next(candidates.Count)];
        var (match, mapId) = SpectatedBattles.MakeRankedMatch(Session, captain);
        m_battle = (match, SpectatedBattles.StartRecorded(match, mapId), captain, mapId);
    }

    /// <summary>Posts the finished battle in the guild's channel, and keeps its replay for those who want to watch it.</summary>
    private void ShareBattle(Guild guild)
    {
        var (match, replay, captain, mapId) = m_battle!.Value;
        m_battle = null;
        // The player may have changed guilds meanwhile.
        if (captain.Guild?.Id != guild.Id)
            return;
        var (tag, side, result) = (BattleMap.NewTag(Session.Random), (int)match.Fighters[0].Team, BattlePay.MakeResult(match));
        Tags.Add(tag);
        while (Tags.Count > MaxReplays)
        {
            Get<Replays>().Delete(Tags[0]);
            Tags.RemoveAt(0);
        }
        Get<Replays>().Add(tag, replay);
        Get<Chats>().Post(guild.Address, captain.Id, captain.Name, post => post.battle_share = new GroupMessage.BattleShareParams
        {
            battle_tag = tag,
            text = CaptainPhrases.GetLine(captain, PhraseOccasion.LookAtThis, UtcNow.ToUnixTimeSeconds()),
            map_id = mapId,
            timestamp = UtcNow.ToUnixTimeSeconds(),
            own_score = (int)BattleLog.Score(result, side),
            enemy_score = (int)Enumerable.Range(1, result.teams.Count - 1).Where(team => team != side).Max(team => BattleLog.Score(result, team)),
            result = match.Winner == 0 ? ArenaResult.Result.TIE : match.Winner == side ? ArenaResult.Result.VICTORY : ArenaResult.Result.LOSS,
            user_id = captain.Id,
        });
    }
}
