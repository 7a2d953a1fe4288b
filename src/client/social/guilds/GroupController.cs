using Zorth.Data;
using Zorth.Engine;
using Zorth.Net;
using Zorth.Proto;
using Zorth.UI;

namespace Zorth.Social;

/// <summary>The player's guild, as the server last told.</summary>
public sealed class GroupController : SingletonPersistentBehaviour<GroupController>
{
    /// <summary>The cards of players that were met as members of the guild or of a fleet.</summary>
    public static readonly Dictionary<uint, MemberInfo> KnownMemberInfos = [];

    /// <summary>Whom the player has met, by name: messages often bring only an id.</summary>
    public static readonly Dictionary<uint, string> KnownUserNames = [];

    /// <summary>Raised with the guild whenever its whole state came.</summary>
    public static readonly ZorthEvent<GroupInfo> OnGroupJoined = new();

    /// <summary>Raised with the guild that was left.</summary>
    public static readonly ZorthEvent<GroupInfo> OnGroupLeft = new();

    /// <summary>Null without a guild, and before the server has told.</summary>
    public GroupInfo? GuildInfo { get; private set; }

    /// <summary>The server has told of the guild, or that there is none.</summary>
    public bool GuildStateInitialized { get; private set; }

    protected override void OnStart()
    {
        RealtimeConnection.AddListener<GroupMembership>(OnGroupMembership);
        RealtimeConnection.AddListener<NoGroup>(OnNoGroup);
        RealtimeConnection.AddListener<LeftGroup>(OnLeftGroup);
        RealtimeConnection.AddListener<GroupError>(OnGroupError);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        RealtimeConnection.RemoveListenersForTarget(this);
    }

    private static bool IsGuild(ulong address, string where)
    {
        if (GroupAddress.Kind(address) == Group.Type.Guild)
            return true;
        Log.Error($"Unsupported group {GroupAddress.Kind(address)}:{GroupAddress.Id(address)} for {where}");
        return false;
    }

    private void OnGroupMembership(GroupMembership msg)
    {
        if (!IsGuild(msg.info.Group, nameof(OnGroupMembership)))
            return;
        GuildStateInitialized = true;
        GuildInfo = msg.info;
        foreach (var member in msg.info.members)
            (KnownUserNames[member.id], KnownMemberInfos[member.id]) = (member.name, member);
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
