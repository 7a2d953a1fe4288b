/*
 * Opens a popup for one chat message and puts it next to the click. Show copies the template, has
 * Prepare fill it in, and only then attaches, measures and places it. Prepare stores the author,
 * input field and any replay found in the text, which the button handlers use later. The message
 * stays highlighted from Prepare until the menu is destroyed.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Links;
using Zorth.Client.Social.Players;
using Zorth.Engine;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Client.Social.Chats;

/// <summary>A menu for a chat message and its author: reply, profile, replay, block. It opens where the player clicked.</summary>
public sealed class ChatMessageContextMenu : Behaviour
{
    private const float Margin = 36;

    [Bound] private Label m_nameLabel = null!;
    [Bound] private SceneObject m_replyButton = null!;
    [Bound] private SceneObject m_reportButton = null!;
    [Bound] private SceneObject m_blockButton = null!;
    [Bound] private SceneObject m_replayButton = null!;
    private uint m_id;
    private InputField? m_inputField;
    private HubChatMessage m_msg = null!;
    private (string Battle, string Player)? m_replay;

    public static void Show(PointerEvent e, string name, uint id, InputField? inputField, HubChatMessage msg)
    {
        if (Scenes.FindTagged("TopmostCanvas") is not { } topmost || Content.Load<SceneObject>(nameof(ChatMessageContextMenu)) is not { } template)
            return;
        var menu = template.CopyDetached(template.Name);
        menu.Require<ChatMessageContextMenu>().Prepare(name, id, inputField, msg);
        menu.SetParent(topmost);
        var canvas = topmost.Rect;
        if (!CanvasCameras.ToLocal(canvas, e.Position, e.PressCamera, out var position))
            position = canvas.Rect.Centre;
        // The size is read just below, in the same frame, so the layout must be brought up to date
        // first.
        Layout.RebuildNow(menu);
        // Above and to the right of the pointer, but within the screen.
        var screen = canvas.Rect;
        position = Vector2.Min(position + new Vector2(screen.Height / 25), screen.Max - menu.Rect.Size - new Vector2(Margin));
        // The lower limit is applied last, so a menu too big for the screen keeps its lower left
        // margin. Subtracting the minimum gives the distance from that corner: with a minimum of
        // -500, -200 becomes 300.
        menu.Rect.AnchoredPosition = Vector2.Max(position, screen.Min + new Vector2(Margin)) - screen.Min;
    }

    public void Prepare(string name, uint id, InputField? inputField, HubChatMessage msg)
    {
        (m_id, m_inputField, m_msg, m_nameLabel.Text) = (id, inputField, msg, name);
        m_replay = ReplayLink.FindIn(msg.Message);
        var isOther = id != PlayedMap.PlayerID;
        m_replyButton.Active = isOther && inputField != null;
        m_blockButton.Active = m_reportButton.Active = isOther;
        m_replayButton.Active = m_replay != null;
        msg.SetHighlight(true);
    }

    protected override void OnDestroy()
    {
        // The message's view may be gone before the menu is.
        if (m_msg.IsAlive())
            m_msg.SetHighlight(false);
    }

    public void Reply()
    {
        if (m_inputField == null)
            return;
        // Replaces whatever the player had already typed.
        m_inputField.Text = $"@{m_nameLabel.Text}, ";
        m_inputField.Activate();
        // Runs on the input field, so the routine doesn't depend on the menu staying open.
        m_inputField.StartRoutine(MoveToEndSoon(m_inputField));
    }

    private static IEnumerator MoveToEndSoon(InputField input)
    {
        yield return null;
        input.MoveToEnd();
    }

    /// <summary>Opens the author's profile. The player can also be reported there.</summary>
    public void Profile() => People.Show(m_id, ReportContext.Chat(m_msg.Group));

    public void Replay()
    {
        if (m_replay is not { } replay)
            return;
        // Set before the replay starts, so that it is watched from this player's side.
        Observing.Current.ObservePlayerTag = replay.Player;
        Observing.WatchReplay(replay.Battle);
    }

    public void Block() => Doors.Open("block-player", m_id);
}
