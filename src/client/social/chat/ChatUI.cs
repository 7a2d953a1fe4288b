using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Social.Chats;

/// <summary>The chat's panel, which slides in over the harbour's left side, with a page for each kind of chat.</summary>
[UpdateOrder(UpdateOrders.BeforeMenu)]
public sealed class ChatUI : SingletonBehaviour<ChatUI>
{
    public static readonly ZorthEvent OnOpenChat = new();

    [Bound] private RectTransform m_animationRoot = null!;
    [Bound] private SceneObject m_content = null!;
    [Bound] private ControlGroup m_shade = null!;
    [Bound] private float m_animationLength = 0.25f;
    private float m_direction;
    private float m_time;

    /// <summary>The page that is open; null while the chat is closed.</summary>
    public DialogTab? SelectedTab { get; private set; }

    /// <summary>How far the panel has slid in, from 0 to 1.</summary>
    public float Openness { get; private set; }

    protected override void OnStart()
    {
        this.Listen(HubView.OnHubVisibilityChanged, visible =>
        {
            if (!visible && SelectedTab is { } tab)
                SelectTab(tab);
        });
        m_content.Active = false;
    }

    /// <summary>Opens a page, or closes the chat if that page is open already.</summary>
    public void SelectTab(DialogTab tab)
    {
        var before = SelectedTab;
        if (before == null && Account.Current.IsInTutorial)
            return;
        if (before == tab)
        {
            SelectedTab = null;
            Close();
            return;
        }
        SelectedTab = tab;
        foreach (var page in tab.Object.Parent!.Children)
            page.Active = page == tab.Object;
        if (before == null)
            Open();
    }

    private void Open()
    {
        m_content.Active = true;
        // The harbour can be used beside the chat; another screen is dimmed and can't.
        m_shade.Object.Active = HubView.ActiveView != null;
        m_direction = 1;
        ScreenKeys.Raise(this);
        OnOpenChat.Invoke();
    }

    private void Close()
    {
        m_direction = -1;
        ScreenKeys.Release(this);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        ScreenKeys.Release(this);
    }

    public void CloseClicked()
    {
        if (SelectedTab is { } tab)
            SelectTab(tab);
    }

    protected override void OnUpdate()
    {
        if (SelectedTab != null && ScreenKeys.UseEscape(this))
            CloseClicked();
        if (m_direction == 0)
            return;
        m_time = Math.Clamp(m_time + GameTime.Delta * m_direction, 0, m_animationLength);
        var t = m_time / m_animationLength;
        Openness = MathF.Sqrt(3 * t * t - 2 * t * t * t);
        m_shade.Opacity = Openness;
        m_animationRoot.AnchoredPosition = m_animationRoot.AnchoredPosition with { X = m_animationRoot.Width * Openness };
        if (m_time > 0 && m_time < m_animationLength)
            return;
        m_direction = 0;
        m_content.Active = m_time > 0;
        m_shade.Object.Active &= m_time > 0;
    }
}
