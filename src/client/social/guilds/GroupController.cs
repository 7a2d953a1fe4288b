using Zorth.Battle;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Meta;
using Zorth.Net;
using Zorth.Proto;
using Zorth.UI;

namespace Zorth.Social;

/// <summary>The player's guild, as the server last told.</summary>
public sealed class GroupController : SingletonPersistentBehaviour<GroupController>
{
    /// <summary>Raised with the guild whenever its whole state came.</summary>
    public static readonly ZorthEvent<GroupInfo> OnGroupJoined = new();

    /// <summary>Raised with the guild that was left.</summary>
    public static readonly ZorthEvent<GroupInfo> OnGroupLeft = new();

    /// <summary>Null without a guild, and before the server has told.</summary>
    public GroupInfo? GuildInfo { get; private set; }

    /// <summary>The server has told of the guild, or that there is none.</summary>
    public bool GuildStateInitialized { get; private set; }

    protected override void OnCreate()
    {
        if (!AwakeBase())
            return;
        this.Listen<GroupMembership>(OnGroupMembership);
        this.Listen<NoGroup>(OnNoGroup);
        this.Listen<LeftGroup>(OnLeftGroup);
        this.Listen<GroupError>(OnGroupError);
    }

    public bool IsGuildMember(uint playerID) => GuildInfo?.IsMember(playerID) == true;

    /// <summary>Officers may always invite, others where anybody may join.</summary>
    public bool CanInviteToGuild(uint id)
    {
        const int closed = (int)(Group.GroupFlags.GROUP_INVITEONLY | Group.GroupFlags.GROUP_BYREQUEST);
        return GuildInfo is { } guild && ((guild.properties.flags & closed) == 0 || guild.IsUserOfficerOrHigher(PlayedMap.PlayerID))
            && !guild.IsMember(id) && !guild.SentInviteTo(id) && !guild.ReceivedJoinRequestFrom(id);
    }

    private static bool IsGuild(ulong address, string where)
    {
        if (GroupAddress.FromRepr(address) is { Type: Group.Type.Guild })
            return true;
        Log.Error($"Unsupported group {GroupAddress.FromRepr(address)} for {where}");
        return false;
    }

    private void OnGroupMembership(GroupMembership msg)
    {
        if (!IsGuild(msg.info.Group, nameof(OnGroupMembership)))
            return;
        GuildStateInitialized = true;
        GuildInfo = msg.info;
        Account.Current.IsInGuild = true;
        foreach (var member in msg.info.members)
            (KnownPlayers.KnownUserNames[member.id], KnownPlayers.KnownMemberInfos[member.id]) = (member.name, member);
        OnGroupJoined.Invoke(msg.info);
    }

    private void OnNoGroup(NoGroup msg)
    {
        if (msg.type == Group.Type.Guild)
            GuildStateInitialized = true;
        else
            Log.Error($"Unsupported group {msg.type} for {nameof(OnNoGroup)}");
    }

    private void OnLeftGroup(LeftGroup msg)
    {
        if (!IsGuild(msg.Group, nameof(OnLeftGroup)) || GuildInfo is not { } guild || guild.Group != msg.Group)
            return;
        GuildInfo = null;
        Account.Current.IsInGuild = false;
        OnGroupLeft.Invoke(guild);
    }

    private static void OnGroupError(GroupError msg)
    {
        if (!ConfirmationDialog.Available)
            return;
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_ERROR");
        dialog.SetText(msg.localization_idSpecified ? msg.localization_id : msg.error switch
        {
            GroupError.Code.NAME_TAKEN => "GROUP_NAME_TAKEN",
            GroupError.Code.SERVICE_UNAVAILABLE => "GROUP_SERVICE_UNAVAILABLE",
            GroupError.Code.ALREADY_IN_GROUP => "GROUP_ALREADY_IN_GROUP",
            GroupError.Code.INSUFFICIENT_CURRENCY => "GROUP_INSUFFICIENT_CURRENCY",
            GroupError.Code.NO_GROUP => "GROUP_NO_GROUP",
            _ => "GROUP_UNKNOWN_ERROR",
        });
        dialog.ShowButton(false);
        dialog.Show();
    }
}
