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

/// <summary>What somebody said, in a bubble: the player's own on the right, everybody else's on the left beside their portrait.</summary>
public sealed class HubChatMessage : ChatMessage, IPointerClick
{
    /// <summary>The bubble's distances from the sides: the face's and the free one.</summary>
    private const float FaceSide = 126, FreeSide = 90, OwnSide = 4;

    /// <summary>Seconds, and the share of its size with which it begins.</summary>
    private const float GrowTime = 0.15f, SmallAtFirst = 0.5f;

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
            ShowFace(SocialController.Recognise(id));
        Prepare(timestamp_utc);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen(SocialController.OnRecognised, card =>
        {
            if (card.id == m_id)
                ShowFace(card);
        });
    }

    /// <summary>It has just been said: the bubble grows from the corner at its speaker.</summary>
    public void Grow() => StartRoutine(Growing());

    private IEnumerator Growing()
    {
        // It would place the small bubble elsewhere.
        m_layout.Enabled = false;
        for (var time = 0f; time < GrowTime; time += GameTime.Delta)
        {
            m_bubble.Transform.LocalScale = new Vector3(float.Lerp(SmallAtFirst, 1, time / GrowTime));
            yield return null;
        }
        StopGrowing();
    }

    private void StopGrowing() => (m_bubble.Transform.LocalScale, m_layout.Enabled) = (Vector3.One, true);

    private void ShowFace(MemberInfo? card) => m_portrait.Require<CaptainIcon>().Prepare(card?.badge ?? 0);

    private void Place(bool isOwn, bool hasHead)
    {
        m_portrait.Active = !isOwn && m_id != null;
        m_head.Active = hasHead;
        m_bubble.Rect.Pivot = new Vector2(isOwn ? 1 : 0, 1);
        // Without a head the time stands behind the text.
        var place = hasHead ? m_head : m_body;
        if (Time.Object.Parent != place)
            Time.Object.SetParent(place);
        m_layout.Alignment = isOwn ? Alignment.TopRight : Alignment.TopLeft;
        m_layout.Padding = m_layout.Padding with { Left = isOwn ? FaceSide : m_id == null ? OwnSide : FaceSide, Right = isOwn ? OwnSide : FreeSide };
    }

    /// <summary>Marks the line that a menu is about.</summary>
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
