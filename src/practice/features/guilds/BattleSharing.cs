using System.Text;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Posts a battle of the player's log in the guild's channel, where it can be watched again.</summary>
public sealed class BattleSharing : Feature
{
    protected internal override void Start() => On<BattleShare>(message =>
    {
        var text = message.text ?? "";
        if (World.Guilds.PlayersGuild is not { } guild || message.group_id != guild.Address || Get<BattleLog>().Find(message.battle_tag) is not { } battle
            || Encoding.UTF8.GetByteCount(text) > StaticData.GetConfigInt("CHAT_MESSAGE_MAXBYTES"))
        {
            Send(new GroupError { error = World.Guilds.PlayersGuild == null ? GroupError.Code.NO_GROUP : GroupError.Code.VALIDATION_FAILED });
            return;
        }
        var me = Account.Get<ProfileState>();
        var side = battle.participants.Find(player => player.user_id == me.UserId)?.team ?? 0;
        Get<Chats>().Post(guild.Address, me.UserId, me.Name, post => post.battle_share = new GroupMessage.BattleShareParams
        {
            battle_tag = battle.tag,
            text = text,
            map_id = battle.map_id,
            timestamp = new DateTimeOffset(DateTime.FromFileTimeUtc(battle.timestamp)).ToUnixTimeSeconds(),
            own_score = ScoreOf(battle, team => team == side),
            enemy_score = ScoreOf(battle, team => team != side),
            result = battle.winning_team == 0 ? ArenaResult.Result.TIE : battle.winning_team == side ? ArenaResult.Result.VICTORY : ArenaResult.Result.LOSS,
            user_id = me.UserId,
        });
        Get<Chats>().ScheduleReplies(guild.Address, text);
    });

    /// <summary>Returns the best score of the teams for which the condition holds; in modes without a score, how many ships of the others were sunk.</summary>
    private static int ScoreOf(BattleInfo battle, Func<uint, bool> isIncluded) => battle.teams.Count > 0
        ? (int)battle.teams.Where(team => isIncluded(team.team)).Select(team => team.score).DefaultIfEmpty().Max()
        : battle.participants.Count(player => player.died && !isIncluded(player.team));
}
