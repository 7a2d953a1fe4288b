using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Now and then a captain shows a battle to the guild. It is really fought, a little in each frame, so that what is told of it is what one sees.</summary>
public sealed class SharedBattles : Feature
{
    private const int Kept = 4;

    /// <summary>So many frames are fought in one: a battle is over within half a minute.</summary>
    private const int Haste = 8;

    private (Match Match, ReplayRecording Film, WorldCaptain Star, uint MapId)? m_battle;
    private DateTimeOffset m_nextAt;

    private List<string> Tags => Account.Get<SharedBattleState>().Tags;

    protected internal override void EnterHub() => m_nextAt = m_nextAt == default ? UtcNow.AddMinutes(Session.Random.Next(3, 7)) : m_nextAt;

    protected internal override void Step()
    {
        if (!Session.IsInHarbour || World.Guilds.PlayersGuild is not { } guild)
            return;
        if (m_battle is not var (match, replay, _, _))
        {
            if (UtcNow >= m_nextAt)
                Begin(guild);
            return;
        }
        for (var i = 0; i < Haste; i++)
        {
            match.Step();
            replay.Step();
        }
        if (match.IsOver)
            Show(guild);
    }

    /// <summary>One of those who sit in the harbour tells of their last battle.</summary>
    public void Begin(Guild guild)
    {
        m_nextAt = UtcNow.AddMinutes(Session.Random.Next(20, 40));
        var there = guild.Members.Where(mate => mate.Activity == CaptainActivity.Harbour && !Get<Friends>().IsBlocked(mate.Id)).ToList();
        if (there.Count == 0)
            return;
        var star = there[Session.Random.Next(there.Count)];
        var (match, mapId) = SpectatedBattle.Around(Session, star);
        m_battle = (match, SpectatedBattle.BeginFilm(match, mapId), star, mapId);
    }

    private void Show(Guild guild)
    {
        var (match, replay, star, mapId) = m_battle!.Value;
        m_battle = null;
        // The player may have changed guilds meanwhile.
        if (star.Guild?.Id != guild.Id)
            return;
        var (tag, side, result) = (BattleMap.NewTag(Session.Random), (int)match.Fighters[0].Team, BattlePay.Tell(match));
        Tags.Add(tag);
        while (Tags.Count > Kept)
        {
            Get<Replays>().Forget(Tags[0]);
            Tags.RemoveAt(0);
        }
        Get<Replays>().Keep(tag, replay);
        Get<Chats>().Post(guild.Address, star.Id, star.Name, said => said.battle_share = new GroupMessage.BattleShareParams
        {
            battle_tag = tag,
            text = CaptainPhrases.GetLine(star, PhraseOccasion.LookAtThis, UtcNow.ToUnixTimeSeconds()),
            map_id = mapId,
            timestamp = UtcNow.ToUnixTimeSeconds(),
            own_score = (int)BattleLog.Score(result, side),
            enemy_score = (int)Enumerable.Range(1, result.teams.Count - 1).Where(team => team != side).Max(team => BattleLog.Score(result, team)),
            result = match.Winner == 0 ? ArenaResult.Result.TIE : match.Winner == side ? ArenaResult.Result.VICTORY : ArenaResult.Result.LOSS,
            user_id = star.Id,
        });
    }
}
