/*
 * Leads a box from the closed state to its rewards. Create calls Prepare, which resets the state;
 * then a click on the icon, a tap beside it or Enter reaches OpenClicked. The contents come as an
 * OpenResult, either through the InventoryController.OnOpened event or from its queue of stored
 * results, and ShowResult passes them to RewardTable. m_open separates the two phases, and
 * m_boxTransientID ties a result to this box. After the opening, taps go to RewardTable, which
 * skips ahead or closes.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Client.Items;

/// <summary>Shows a box that the player opens with a tap, and then what was in it. Some boxes show their contents on cards that are turned one by one.</summary>
public sealed class BoxOpeningDialog : Dialog, IPointerPress, IPointerRelease
{
    public delegate void OpenHandler();

    private const double MaxTapSeconds = 0.5;
    /// <summary>
    /// A share of the screen's height: 54 at a height of 1080.
    /// </summary>
    private const float MaxTapDistance = 0.05f;
    private const float SecondsToTip = 5;
    private const float SecondsToTipInTutorial = 1;
    private const float RaysOpacity = 0.5f, HaloOpacity = 0.7f;

    [Bound] private RewardTable m_rewards = null!;
    [Bound] private BoxIcon m_boxIcon = null!;
    [Bound] private SceneObject m_boxRoot = null!;
    [Bound] private Label m_tip = null!;
    [Bound] private Animator m_openAnimation = null!;
    [Bound] private TextLocalizer m_countLabel = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private Image m_rays = null!;
    [Bound] private Image m_halo = null!;
    private ItemBoxRow m_row = null!;
    /// <summary>
    /// An owned box uses its own TemporaryID; otherwise this is the caller's id, which may be null.
    /// </summary>
    private uint? m_boxTransientID;
    /// <summary>
    /// m_isDynamicBox means that no InventoryBox was given; it does not come from the row's
    /// IsDynamic.
    /// </summary>
    private bool m_isDynamicBox, m_open;
    private SceneObject? m_glow, m_openEffect;

    internal SceneObject Box => m_boxIcon.Object;

    /// <summary>Called once, when the player opens the box.</summary>
    public OpenHandler? OnOpened { get; set; }

    /// <param name="current">The box's number in a series of <paramref name="count"/>.</param>
    public static BoxOpeningDialog Create(InventoryBox box, int current, int count, uint? boxTransientID) => Create(box, box.BoxData, current, count, boxTransientID);

    /// <summary>For a box that the server has opened already.</summary>
    public static BoxOpeningDialog Create(ItemBoxRow row, int current, int count, uint? boxTransientID) => Create(null, row, current, count, boxTransientID);

    private static BoxOpeningDialog Create(InventoryBox? box, ItemBoxRow row, int current, int count, uint? boxTransientID)
    {
        var dialog = GetInstance<BoxOpeningDialog>(DialogAssets.Require(nameof(BoxOpeningDialog)));
        dialog.Prepare(box, row, current, count, boxTransientID);
        return dialog;
    }

    private void Prepare(InventoryBox? box, ItemBoxRow row, int current, int count, uint? boxTransientID)
    {
        (m_row, m_isDynamicBox, m_boxTransientID) = (row, box == null, box?.TemporaryID ?? boxTransientID);
        (m_open, OnOpened) = (false, null);
        m_rewards.Prepare(row.GachaRevealFlow, row.ContentDescription);
        m_tip.FadeOpacity(0, 0);
        // Hidden only for a single box, 1 of 1.
        m_countLabel.Object.Active = count != 1 || current != 1;
        m_countLabel.SetArguments(current, count);
        if (box != null)
            m_boxIcon.Prepare(box);
        else
            m_boxIcon.Prepare(row);
        m_name.SetTextAndArguments(row.Name);
        m_name.Object.Active = true;
        var light = ZorthColors.Rarity(row.Rarity);
        (m_rays.Colour, m_halo.Colour) = (light with { A = RaysOpacity }, light with { A = HaloOpacity });
        m_boxIcon.DisableDragging();
        m_boxIcon.SetClickAction(OpenClicked);
        // Undoes what OpenClicked switches off.
        m_boxIcon.Require<ControlGroup>().TakesPointers = true;
        // Must run before the new glow is stored, or the reference to the old one would be lost.
        ClearEffects();
        m_glow = BaseItemIcon.LoadGlowEffect(row.Rarity, 900);
        m_glow?.SetParent(m_boxRoot);
        m_glow?.MoveFirst();
    }

    private void ClearEffects()
    {
        m_glow?.Destroy();
        m_openEffect?.Destroy();
        (m_glow, m_openEffect) = (null, null);
    }

    protected override void OnEnable()
    {
        this.Listen(InventoryController.OnOpened, OnOpenResult);
        // m_open outlives a disabling, so the animator is brought back to the phase the dialog was
        // in.
        m_openAnimation.SetBool("Open", m_open);
        StartRoutine(ShowTip());
        // The server's answer may have come while another dialog covered this one.
        if (m_open && m_boxTransientID is { } id && InventoryController.Instance?.GetAndRemoveBoxOpenQueueResult(id) is { } result)
            ShowResult(result);
    }

    protected override void OnDisable()
    {
        ClearEffects();
    }

    /// <summary>Lets Enter open the box.</summary>
    protected override void OnUpdate()
    {
        // The key is asked for last, only when this dialog is on top and the box is closed. Once
        // rewards are laid out, RewardTable handles Enter itself.
        if (!m_open && DialogManager.Instance is { } dialogs && dialogs.TopMostDialog == this && ScreenKeys.UseEnter(dialogs, Box))
            OpenClicked();
    }

    private IEnumerator ShowTip()
    {
        yield return Wait.Seconds(Account.Current.IsInTutorial ? SecondsToTipInTutorial : SecondsToTip);
        // The box may have been opened during the wait.
        if (!m_open)
            m_tip.FadeOpacity(1, 0.5f);
    }

    public void OpenClicked()
    {
        // Several inputs lead here, and only the first may open the box.
        if (m_open)
            return;
        // Set before ShowResult can run, since that passes m_open to the animator.
        m_open = true;
        // From now on taps pass through the box.
        m_boxIcon.Require<ControlGroup>().TakesPointers = false;
        m_glow?.Destroy();
        m_glow = null;
        m_tip.FadeOpacity(0, 0.1f);
        // The rewards' grade is shown in its place.
        m_name.Object.Active = false;
        m_openEffect = BaseItemIcon.LoadOpenEffect(m_row.Rarity);
        m_openEffect?.SetParent(m_boxRoot);
        // An owned box is requested from the server by its id, which Prepare has set, and the
        // answer reaches OnOpenResult. Otherwise a stored result is shown at once. If there is
        // none, End offers the close button, and RewardTable.Show hides it again if the contents
        // still arrive.
        if (!m_isDynamicBox)
            InventoryController.Open(m_boxTransientID!.Value);
        else if (m_boxTransientID is { } id && InventoryController.Instance?.GetAndRemoveBoxOpenQueueResult(id) is { } stored)
            ShowResult(stored);
        else
            m_rewards.End();
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.BoxOpenEvent);
        OnOpened?.Invoke();
        OnOpened = null;
    }

    /// <summary>
    /// Without an owned box, only a result that names this box counts, and only after the tap;
    /// before that, OpenClicked looks in the queue instead. An owned box also accepts a result that
    /// names no box: box 7 ignores a result for box 9 but shows an unnamed one.
    /// </summary>
    internal void OnOpenResult(OpenResult msg)
    {
        var isNamed = msg.box_transient_idSpecified && msg.box_transient_id == m_boxTransientID;
        // A box that the server has opened already may be tapped before its contents arrive.
        if (m_isDynamicBox ? m_open && isNamed : isNamed || !msg.box_transient_idSpecified || m_boxTransientID == null)
            ShowResult(msg);
    }

    private void ShowResult(OpenResult msg)
    {
        // The opening animation starts here, with the contents, and not at the tap.
        m_openAnimation.SetBool("Open", m_open);
        m_rewards.Show(msg.transient_id, msg.resources);
        // Takes a stored copy out of the queue, so that OnEnable doesn't show the same rewards
        // again.
        if (msg.box_transient_idSpecified)
            InventoryController.Instance?.GetAndRemoveBoxOpenQueueResult(msg.box_transient_id);
    }

    /// <summary>
    /// RewardTable notes whether closing was already possible when the press began; SkipToEnd
    /// relies on that at release.
    /// </summary>
    public void OnPointerPress(PointerEvent e) => m_rewards.OnPressed();

    public void OnPointerRelease(PointerEvent e)
    {
        // A press longer than half a second, or one that moved too far, is no tap. Values exactly
        // at the limits still count.
        if (GameTime.RealTime - e.PressTime > MaxTapSeconds || Vector2.Distance(e.Position, e.PressPosition) > MaxTapDistance * Device.ScreenHeight)
            return;
        // A tap beside the box counts too.
        if (m_open)
            m_rewards.SkipToEnd();
        else
            OpenClicked();
    }
}
