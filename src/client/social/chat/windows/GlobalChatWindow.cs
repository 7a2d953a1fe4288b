/*
 * Keeps the public channels that ChatController reports and points the chat window at the selected
 * one. Prepare subscribes to the events, OnAddChatChannel fills m_rooms and the drop-down list in
 * the same order, so an index in one is valid in the other. A selection, by ChatController or by
 * the player, ends in SelectChannel, which sets Group and the input. While the captain's level is
 * too low it goes no further than the drop-down list, and OnCaptainLevelChanged joins the channel
 * later.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Chats;

/// <summary>The public channels, of which the player selects one.</summary>
public sealed class GlobalChatWindow : ChatWindow
{
    private readonly record struct Room(ulong GroupID, string Name, bool Writable);

    [Bound] private DropDown m_channels = null!;
    [Bound] private ControlGroup m_inputGroup = null!;
    [Bound] private TextLocalizer m_unlockText = null!;
    [Bound] private SceneObject m_muted = null!;
    [Bound] private CountdownTimer m_mutedFor = null!;
    private readonly List<Room> m_rooms = [];

    protected override bool CountsOldMessages => false;

    private static bool IsUnlocked => StaticData.IsUnlocked(CaptainRow.ClientUnlock.GLOBAL_CHAT, (int)Captain.Level);

    /// <summary>Called once, while the window is still closed.</summary>
    public void Prepare()
    {
        ChatController.OnAddChatChannel.AddListener(OnAddChatChannel);
        ChatController.OnSelectedChatChannel.AddListener(OnSelectedChatChannel);
        Captain.OnCaptainLevelChanged.AddListener(OnCaptainLevelChanged);
        m_unlockText.SetArguments(StaticData.GetUnlockLevel(CaptainRow.ClientUnlock.GLOBAL_CHAT));
        m_channels.ClearOptions();
    }

    /// <summary>Shows until when the player is banned from writing. Without a time the ban is over.</summary>
    public void OnActiveBan(ActiveChatBan ban)
    {
        m_muted.Active = ban.end_timestampSpecified;
        // The cap of 4294967295 seconds, a time in the year 2106, keeps a huge end_timestamp
        // within the range of FromUnixTimeSeconds, which throws beyond the year 9999.
        if (ban.end_timestampSpecified)
            m_mutedFor.TargetTimeStamp = DateTimeOffset.FromUnixTimeSeconds((long)Math.Min(ban.end_timestamp, uint.MaxValue)).ToFileTime();
        ShowInput();
    }

    /// <summary>
    /// The m_muted object itself holds the state of the ban, so OnActiveBan must set it before
    /// calling this.
    /// </summary>
    private void ShowInput() => m_inputGroup.Object.Active = Group != null && !m_muted.Active;

    /// <summary>Removes the listeners that <see cref="Prepare"/> has added.</summary>
    public void UnPrepare()
    {
        ChatController.OnAddChatChannel.RemoveListener(OnAddChatChannel);
        ChatController.OnSelectedChatChannel.RemoveListener(OnSelectedChatChannel);
        Captain.OnCaptainLevelChanged.RemoveListener(OnCaptainLevelChanged);
    }

    private void OnAddChatChannel(ulong groupID, string channelName, bool readable, bool writable)
    {
        var room = new Room(groupID, channelName, writable);
        // A channel that is already known is replaced in place, so that the indexes of the others,
        // and thus the selection, keep their meaning.
        var index = m_rooms.FindIndex(known => known.GroupID == groupID);
        if (index < 0)
            m_rooms.Add(room);
        else
            m_rooms[index] = room;
        ShowRooms();
        if (index >= 0 && index == m_channels.Value)
            UIUtils.SetInteractable(m_inputGroup, writable);
    }

    /// <summary>Updates the names in the drop-down list.</summary>
    private void ShowRooms()
    {
        m_channels.ClearOptions();
        m_channels.Add(m_rooms.Select(room => new DropDown.Option(() => Localization.Instance.Get(room.Name))));
    }

    private void OnSelectedChatChannel(ulong groupID)
    {
        var index = m_rooms.FindIndex(room => room.GroupID == groupID);
        // An unknown id falls back to the first room. With rooms 3 and 5 and a chosen id of 7,
        // index becomes 0, and as 3 differs from 7 the server is told of the change. If the id is
        // found, it isn't told.
        if (index < 0)
        {
            Log.Warning($"The chosen room {GroupAddress.FromRepr(groupID)} isn't among those that there are");
            if (m_rooms.Count == 0)
                return;
            index = 0;
        }
        m_channels.Value = index;
        if (IsUnlocked)
            SelectChannel(index, m_rooms[index].GroupID != groupID);
    }

    public void OnChannelDropdownValueChanged(int index)
    {
        if (IsUnlocked)
            SelectChannel(index, true);
    }

    /// <summary>
    /// The index must lie within m_rooms, or the lookup throws before anything has changed.
    /// </summary>
    private void SelectChannel(int index, bool notifyServer)
    {
        var room = m_rooms[index];
        // Before the change it also cancels the old channel's download.
        ClearHistory();
        Group = GroupAddress.FromRepr(room.GroupID);
        ClearHistory();
        UIUtils.SetInteractable(m_inputGroup, room.Writable);
        ShowInput();
        if (notifyServer)
            ChatController.SelectChannel(room.GroupID);
    }

    public void ClearHistory() => ClearMessages();

    private void OnCaptainLevelChanged()
    {
        // A Group that is set means a channel was joined already, so later level-ups don't clear
        // its messages.
        if (Group != null || !IsUnlocked || m_rooms.Count == 0)
            return;
        // Without a selection the value may be negative; Math.Max then takes the first room.
        SelectChannel(Math.Max(0, m_channels.Value), false);
        // Those that came while the chat was locked weren't kept.
        RequestMessages();
    }

    public void ClearChannels()
    {
        m_channels.ClearOptions();
        m_rooms.Clear();
    }
}
