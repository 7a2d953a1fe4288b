using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Platform;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Hub;

/// <summary>Shows the balance of a resource. When it grows, the number counts up.</summary>
public sealed class Resourcebar : Behaviour, IResourceTarget
{
    /// <summary>For resources without a limit: the amount at which the bar is four fifths full.</summary>
    private const float FourFifthsFull = 42_000;

    private sealed class Seen : Dictionary<ResourceType.Type, float>;

    [Bound] private ResourceType.Type m_resourceType;
    [Bound] private ResourceIcon m_resourceIcon = null!;
    [Bound] private Label m_balanceText = null!;

    /// <summary>A bar that shows how near the balance is to its limit.</summary>
    [Bound] private Image m_current = null!;
    [Bound] private SceneObject? m_infoIcon;
    [Bound] private Button? m_moreInfoButton;
    [Bound] private ToolTip? m_toolTip;
    [Bound] private ParticleAttractor? m_attractor;
    [Bound] private Transform? m_plane;
    [Bound] private bool m_startWithoutAnimation = true;
    private float m_currentFloat, m_currentVelocity;
    private Routine? m_update, m_info;
    private bool m_isCounting;

    /// <summary>The balances that were last shown, on any screen. From there the next bar counts on.</summary>
    private static Seen LastSeen => Account.Current.Get<Seen>();

    public ResourceType.Type Kind => m_resourceType;

    /// <summary>Where the icons of a gain fly to, and the effect that attracts them.</summary>
    public (Transform? Plane, ParticleAttractor? Attractor) Target => (m_plane, m_attractor);

    public void Prepare(ResourceType.Type resourceType, bool forceReset = false)
    {
        var old = m_resourceType;
        m_resourceType = resourceType;
        ShowKind();
        if (old == resourceType && !forceReset)
            return;
        m_currentVelocity = 0;
        m_currentFloat = Known(resourceType);
        Restart();
    }

    /// <summary>The balance, or infinity if the server hasn't sent it yet, so that the first one doesn't count as a gain.</summary>
    private static float Known(ResourceType.Type type) => ZorthResources.Resources.ContainsKey(type) ? ZorthResources.Get(type) : float.PositiveInfinity;

    private void ShowKind()
    {
        m_info?.Stop();
        m_info = IsOn ? StartRoutine(ShowInfo()) : null;
        m_resourceIcon.Prepare(m_resourceType);
        m_toolTip?.TextID = StaticData.Resources.SingleOrDefault(row => row.ResourceID == m_resourceType)?.Description;
    }

    protected override void OnEnable()
    {
        ShowKind();
        this.Listen(ZorthResources.OnChanged, Changed);
        m_currentFloat = m_startWithoutAnimation ? Known(m_resourceType) : LastSeen.GetValueOrDefault(m_resourceType, float.PositiveInfinity);
        Restart();
    }

    protected override void OnDisable() => m_moreInfoButton?.Clicked.RemoveAll();

    private void Changed(ResourceType.Type type)
    {
        if (type == m_resourceType && !m_isCounting)
            Restart();
    }

    private void Restart()
    {
        m_update?.Stop();
        m_isCounting = false;
        m_update = IsOn ? StartRoutine(Update()) : null;
    }

    /// <summary>Whether the player can see the bar. Only then does it count.</summary>
    private bool IsVisible => !LoadingScreen.Instance.IsAlive() && !Account.Current.BlockNotifications
        && (DialogManager.Instance?.IsShowingDialog() != true || GetInParents<Dialog>() != null);

    private IEnumerator Update()
    {
        yield return Wait.Until(() => Account.Current.IsMapShown && ZorthResources.Resources.ContainsKey(m_resourceType));
        m_currentFloat = Math.Min(m_currentFloat, ZorthResources.Get(m_resourceType));
        Show();
        yield return Wait.Until(() => IsVisible);
        if (ZorthResources.Get(m_resourceType) - m_currentFloat is >= 1 and var gain)
            EffectController.Instance?.SpawnGain(m_resourceType, (uint)gain);
        m_isCounting = true;
        while (Animate())
            yield return null;
        m_isCounting = false;
    }

    /// <summary>If the law on payment services applies, a click shows how much of the balance was earned and how much was bought.</summary>
    private IEnumerator ShowInfo()
    {
        m_infoIcon?.Active = false;
        m_moreInfoButton?.Clicked.RemoveAll();
        yield return Wait.Until(() => PaymentServices.IsPSAConsentsFetched);
        if (!PaymentServices.IsPaymentServicesActApplicable || !ZorthResources.HasPaidPart(m_resourceType))
            yield break;
        m_infoIcon?.Active = true;
        m_toolTip?.Enabled = false;
        m_moreInfoButton?.Clicked.Add(() => Doors.Open("currency-balance", m_resourceType));
    }

    /// <summary>Counts up a little, by at least one, or shows a lower balance at once. False when the balance is reached.</summary>
    private bool Animate()
    {
        var balance = ZorthResources.Get(m_resourceType);
        m_currentFloat = Math.Min(SmoothDamp.Step(m_currentFloat, balance, ref m_currentVelocity, 0.3f, GameTime.Delta) + 1, balance);
        return Show() != balance;
    }

    private int Show()
    {
        var shown = (int)MathF.Round(m_currentFloat);
        LastSeen[m_resourceType] = m_currentFloat;
        var cap = ZorthResources.Cap(m_resourceType);
        m_current.Fill = cap is > 0 ? m_currentFloat / cap.Value : MathF.Cbrt(MathF.Atan(m_currentFloat / FourFifthsFull) / (MathF.PI / 2));
        m_balanceText.Text = PriceLabel.FormatCurrency(shown, false);
        m_balanceText.Colour = cap != null && shown >= cap ? ZorthColors.red : Colour.White;
        if (cap is { } limit)
            m_toolTip?.SetArguments(PriceLabel.FormatCurrency(limit, false));
        return shown;
    }
}
