using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Guilds;

/// <summary>Asks before a boost is bought, if the law on payment services requires it.</summary>
public sealed class GuildBoostDialog : MembersDialog
{
    [Bound] private GuildBoost m_guildBoost = null!;

    public static GuildBoostDialog Create(GuildQuestBoostRow row, int count, ClaimableQuestBoost? gift)
    {
        var dialog = GetInstance<GuildBoostDialog>(DialogAssets.Require(nameof(GuildBoostDialog)));
        dialog.m_guildBoost.Prepare(row, count, gift);
        return dialog;
    }
}
