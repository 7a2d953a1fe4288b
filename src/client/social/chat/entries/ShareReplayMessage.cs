/*
 * Turns the data of a shared battle into labels and keeps two values for later clicks: the
 * sharer's id, which opens their profile and sets whose side is watched, and the battle's tag,
 * which finds the replay.
 */
using System.Globalization;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Chats;

/// <summary>A battle that a member shares with the guild: its result, and a button to watch it.</summary>
public sealed class ShareReplayMessage : ChatMessage, IPointerClick
{
    [Bound] private Label m_sender = null!;
    [Bound] private Label m_score = null!;
    [Bound] private Label m_timestamp = null!;
    [Bound] private Label m_message = null!;
    [Bound] private TextLocalizer m_result = null!;
    [Bound] private TextLocalizer m_map = null!;
    [Bound] private Image m_mapImage = null!;
    private uint m_id;

    public string BattleTag { get; private set; } = "";

    public void Prepare(string username, GroupMessage.BattleShareParams param, long timestamp_utc)
    {
        (m_id, BattleTag) = (param.user_id, param.battle_tag);
        // Throws unless exactly one row has this id, before any label has changed.
        var map = StaticData.Maps.Data.Single(row => row.ID == param.map_id);
        m_sender.Text = username;
        // Own score first, so 3 and 1 give "3-1". The invariant culture keeps the digits and signs
        // the same in every language.
        m_score.Text = string.Create(CultureInfo.InvariantCulture, $"{param.own_score}-{param.enemy_score}");
        m_result.TextID = param.result switch
        {
            ArenaResult.Result.VICTORY => "MT_COMBAT_RESULT_VICTORY",
            ArenaResult.Result.TIE => "MT_COMBAT_RESULT_TIE",
            _ => "MT_COMBAT_RESULT_LOSS",
        };
        m_map.TextID = map.Name;
        // The time of the battle's data, converted to local time. The message's own time is the
        // separate timestamp_utc, passed on below.
        m_timestamp.Text = StringUtils.FormatDateTime(GameTime.ToLocal(DateUtil.UnixTimeToDateTime(param.timestamp)).DateTime);
        m_message.Text = param.text;
        // Hides the label when the sharer wrote nothing.
        m_message.Object.Active = param.text.Length > 0;
        m_mapImage.Sprite = Content.Load<Sprite>(map.FileName + "_icon");
        Prepare(timestamp_utc);
    }

    public void WatchReplay()
    {
        // Set before the replay starts, so that it is already in place when WatchReplay runs.
        Observing.Current.ObservePlayerID = m_id;
        Observing.WatchReplay(BattleTag);
    }

    public void OnPointerClick(PointerEvent e) => People.Show(m_id);
}
