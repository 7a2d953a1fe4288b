using System.Collections;
using System.Numerics;
using Zorth.Client.Accounts;
using Zorth.Client.Adverts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using MemberInfo = Zorth.Proto.MemberInfo;

namespace Zorth.Client.Social.Chats;

/// <summary>A written message in a bubble: the player's own on the right, those of others on the left beside a portrait.</summary>
public sealed class HubChatMessage : ChatMessage, IPointerClick
{
    /// <summary>The bubble's distance from the window's edges: on the side with the portrait, on the side without one, and for the player's own messages.</summary>
    private const float PortraitMargin = 126, FreeMargin = 90, OwnMargin = 4;

    /// <summary>The animation of a new bubble: its duration in seconds, and the size at its start.</summary>
    private const float GrowTime = 0.15f, GrowFrom = 0.5f;

    [Bound] private Label m_sender = null!;
    [Bound] private Label m_prefix = null!;
    [Bound] private Label m_message = null!;
    [Bound] private SceneObject m_highlight = null!;
    [Bound] private SceneObject m_portrait = null!;
    [Bound] private Image m_bubble = null!;
    [Bound] private SceneObject m_head = null!;
    [Bound] private SceneObject m_body = null!;
    [Bound] private VerticalLayout m_layout = null!;
    [Bound] private Sprite m_said = null!;
    [Bound] private Sprite m_saidOwn = null!;
    [Bound] private Sprite m_saidToMe = null!;
    private uint? m_id;
    private string? m_link;
    private bool m_isLinkSurvey;
    private InputField? m_inputField;

    public string Message => m_message.Text;

    public void Prepare(uint? senderId, long timestamp_utc, Func<string> sender, Func<string> message, bool richText, string? link, bool isLinkSurvey,
        InputField? inputField, SenderPrefix.Prefix? prefix)
    {
        (m_id, m_link, m_isLinkSurvey, m_inputField) = (senderId, link, isLinkSurvey, inputField);
        SetHighlight(false);
        StopGrowing();
        var isOwn = senderId == PlayedMap.PlayerID;
        var isToMe = !isOwn && PlayerName.Name.Length > 0 && message().Contains("@" + PlayerName.Name, StringComparison.OrdinalIgnoreCase);
        m_prefix.Object.Active = prefix != null;
        m_prefix.Text = $"[{prefix}]";
        m_prefix.Colour = prefix switch
        {
            SenderPrefix.Prefix.DEV => ZorthColors.green,
            SenderPrefix.Prefix.MOD => ZorthColors.rarityLegendary,
            SenderPrefix.Prefix.MVP => ZorthColors.rarityEpic,
            _ => m_prefix.Colour,
        };
        m_sender.SetText(sender);
        m_message.Rich = richText;
        m_message.SetText(message);
        m_message.Colour = isToMe ? Colour.FromBytes(255, 235, 4) : Colour.White;
        Place(isOwn, !isOwn || prefix != null);
        m_bubble.Sprite = isOwn ? m_saidOwn : isToMe ? m_saidToMe : m_said;
        if (senderId is { } id && !isOwn)
            ShowPortrait(SocialController.FindOrRequest(id));
        Prepare(timestamp_utc);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen(SocialController.OnMemberInfoReceived, card =>
        {
            if (card.id == m_id)
                ShowPortrait(card);
        });
    }

    /// <summary>Plays the animation for a new message, in which the bubble grows to its full size.</summary>
    public void Grow() => StartRoutine(Growing());

    private IEnumerator Growing()
    {
        // The layout would move the bubble while it is small.
        m_layout.Enabled = false;
        for (var time = 0f; time < GrowTime; time += GameTime.Delta)
        {
            m_bubble.Transform.LocalScale = new Vector3(float.Lerp(GrowFrom, 1, time / GrowTime));
            yield return null;
        }
        StopGrowing();
    }

    private void StopGrowing() => (m_bubble.Transform.LocalScale, m_layout.Enabled) = (Vector3.One, true);

    private void ShowPortrait(MemberInfo? card) => m_portrait.Require<CaptainIcon>().Prepare(card?.badge ?? 0);

    private void Place(bool isOwn, bool hasHeader)
    {
        m_portrait.Active = !isOwn && m_id != null;
        m_head.Active = hasHeader;
        m_bubble.Rect.Pivot = new Vector2(isOwn ? 1 : 0, 1);
        // Without a line for the sender's name, the time stands behind the text.
        var place = hasHeader ? m_head : m_body;
        if (Time.Object.Parent != place)
            Time.Object.SetParent(place);
        m_layout.Alignment = isOwn ? Alignment.TopRight : Alignment.TopLeft;
        m_layout.Padding = m_layout.Padding with { Left = isOwn ? PortraitMargin : m_id == null ? OwnMargin : PortraitMargin, Right = isOwn ? OwnMargin : FreeMargin };
    }

    /// <summary>Highlights the message while its menu is open.</summary>
    public void SetHighlight(bool on) => m_highlight.Active = on;

    public void OnPointerClick(PointerEvent e)
    {
        if (m_isLinkSurvey)
            Ads.Instance?.WatchInboxSurvey();
        else if (!string.IsNullOrEmpty(m_link))
            Device.OpenLink(m_link);
        else if (m_id is { } id)
            ChatMessageContextMenu.Show(e, m_sender.Text, id, m_inputField, this);
    }
}
