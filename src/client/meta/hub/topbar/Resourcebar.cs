using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Platform;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Hub;

/// <summary>The balance of one resource, counting up when something is gained.</summary>
public sealed class Resourcebar : Behaviour, IResourceTarget
{
    /// <summary>With so much of a resource that has no limit, the gauge is four fifths full.</summary>
    private const float Plenty = 42_000;

    private sealed class Seen : Dictionary<ResourceType.Type, float>;

    [Bound] private ResourceType.Type m_resourceType;
    [Bound] private ResourceIcon m_resourceIcon = null!;
    [Bound] private Label m_balanceText = null!;

    /// <summary>The gauge: how much of the room for this resource is taken.</summary>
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

    /// <summary>What the player last saw of each balance, on whichever screen: there the next bar goes on.</summary>
    private static Seen LastSeen => Account.Current.Get<Seen>();

    public ResourceType.Type Kind => m_resourceType;

    /// <summary>Where gains fly to, and what they hit there.</summary>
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

    /// <summary>The first balance of all is no gain, whoever shows it first.</summary>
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

    /// <summary>Nothing counts where the player can't see it.</summary>
    private bool IsSeen => !LoadingScreen.Instance.IsAlive() && !Account.Current.BlockNotifications
        && (DialogManager.Instance?.IsShowingDialog() != true || GetInParents<Dialog>() != null);

    private IEnumerator Update()
    {
        yield return Wait.Until(() => Account.Current.IsMapShown && ZorthResources.Resources.ContainsKey(m_resourceType));
        m_currentFloat = Math.Min(m_currentFloat, ZorthResources.Get(m_resourceType));
        Show();
        yield return Wait.Until(() => IsSeen);
        if (ZorthResources.Get(m_resourceType) - m_currentFloat is >= 1 and var gain)
            EffectController.Instance?.SpawnGain(m_resourceType, (uint)gain);
        m_isCounting = true;
        while (Animate())
            yield return null;
        m_isCounting = false;
    }

    /// <summary>Where the law asks for it, the bar tells what was earned and what was bought.</summary>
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

    /// <summary>A rise counts up, by one at least; a fall is shown at once.</summary>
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
        m_current.Fill = cap is > 0 ? m_currentFloat / cap.Value : MathF.Cbrt(MathF.Atan(m_currentFloat / Plenty) / (MathF.PI / 2));
        m_balanceText.Text = PriceLabel.FormatCurrency(shown, false);
        m_balanceText.Colour = cap != null && shown >= cap ? ZorthColors.red : Colour.White;
        if (cap is { } most)
            m_toolTip?.SetArguments(PriceLabel.FormatCurrency(most, false));
        return shown;
    }
}
