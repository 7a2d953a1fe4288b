using System.Collections;
using System.Globalization;
using Zorth.Audio;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Tables;
using Zorth.UI;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Meta;

/// <summary>A box to tap open, and what was in it. Chests of the better kind turn up their contents card by card.</summary>
public sealed class BoxOpeningDialog : Dialog, IPointerPress, IPointerRelease
{
    public delegate void OpenHandler();

    private const double LongestTap = 0.5;
    private const float WidestTap = 0.05f;
    private const float PatienceWithClosedBox = 5;

    [Bound] private BoxIcon m_boxIcon = null!;
    [Bound] private SceneObject m_boxRoot = null!;
    [Bound] private SceneObject m_items = null!;
    [Bound] private SceneObject m_resourceLabel = null!;
    [Bound] private Label m_tip = null!;
    [Bound] private Animator m_openAnimation = null!;
    [Bound] private SceneObject m_closeButton = null!;
    [Bound] private TextLocalizer m_countLabel = null!;
    [Bound] private SceneObject m_card = null!;
    [Bound] private TextLocalizer m_gradeText = null!;
    private readonly List<UnrevealedGachaReward> m_unrevealedRewards = [];
    private LuckyTest m_luck = new([]);
    private ItemBoxRow m_row = null!;
    private uint? m_boxTransientID;
    private bool m_isDynamicBox, m_open, m_canSkipToEnd;
    private int m_numberOfUnrevealedRewards;
    private SceneObject? m_glow, m_openEffect;

    /// <summary>Runs once, when the box is tapped open.</summary>
    public OpenHandler? OnOpened { get; set; }

    /// <param name="current">The box's place in a series of <paramref name="count"/>.</param>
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
        (m_open, m_canSkipToEnd, m_numberOfUnrevealedRewards, OnOpened) = (false, false, 0, null);
        m_unrevealedRewards.Clear();
        m_items.DestroyChildren();
        m_gradeText.Object.Active = m_closeButton.Active = false;
        m_tip.FadeOpacity(0, 0);
        m_countLabel.Object.Active = count != 1 || current != 1;
        m_countLabel.SetArguments(current, count);
        m_luck = new LuckyTest(row.GachaRevealFlow ? LuckyTest.Promised(row) : []);
        if (box != null)
            m_boxIcon.Prepare(box);
        else
            m_boxIcon.Prepare(row);
        m_boxIcon.DisableDragging();
        m_boxIcon.SetClickAction(OpenClicked);
        m_boxIcon.Require<ControlGroup>().TakesPointers = true;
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
        m_openAnimation.SetBool("Open", m_open);
        StartRoutine(ShowTip());
    }

    protected override void OnDisable()
    {
        ClearEffects();
    }

    private IEnumerator ShowTip()
    {
        yield return Wait.Seconds(PatienceWithClosedBox);
        if (!m_open)
            m_tip.FadeOpacity(1, 0.5f);
    }

    public void OpenClicked()
    {
        if (m_open)
            return;
        m_open = true;
        // From now on taps go to what lies behind the box.
        m_boxIcon.Require<ControlGroup>().TakesPointers = false;
        m_glow?.Destroy();
        m_glow = null;
        m_tip.FadeOpacity(0, 0.1f);
        m_openEffect = BaseItemIcon.LoadOpenEffect(m_row.Rarity);
        m_openEffect?.SetParent(m_boxRoot);
        if (!m_isDynamicBox)
            InventoryController.Open(m_boxTransientID!.Value);
        else if (m_boxTransientID is { } id && InventoryController.Instance?.GetAndRemoveBoxOpenQueueResult(id) is { } stored)
            ShowResult(stored);
        else
            End();
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.BoxOpenEvent);
        OnOpened?.Invoke();
        OnOpened = null;
    }

    internal void OnOpenResult(OpenResult msg)
    {
        if (!m_isDynamicBox && !(msg.box_transient_idSpecified && msg.box_transient_id != m_boxTransientID))
            ShowResult(msg);
    }

    private void ShowResult(OpenResult msg)
    {
        m_openAnimation.SetBool("Open", m_open);
        m_canSkipToEnd = true;
        WaitForSecondsResultsScreen.timeScale = 1;
        // Several pieces may have gone to one stack: it is shown once, with their number.
        var things = msg.transient_id.GroupBy(id => id).Select(group => (Id: group.Key, Count: group.Count())).ToList();
        var count = msg.resources.Count + things.Count;
        var slots = Enumerable.Range(0, count).ToList();
        slots.Shuffle();
        var next = 0;
        foreach (var resource in msg.resources)
        {
            var row = StaticData.Resources.Single(row => row.ResourceID == resource.type);
            var label = m_resourceLabel.Copy(m_items);
            label.Active = true;
            label.Require<PriceLabel>().Prepare(resource.amount, resource.type, gain: true, largeIcon: true);
            Place(label, slots[next++], count, row.Rarity ?? 1, m_row.GachaRevealFlow, row);
        }
        foreach (var (id, number) in things)
        {
            if (InventoryController.Instance?.Items.GetValueOrDefault(id) is not { } item || IconOf(item, number) is not { } icon)
            {
                next++;
                continue;
            }
            icon.DisableDragging();
            icon.OpenInfoFromClick(ItemInfoDialog.Mode.View);
            icon.Object.SetParent(m_items);
            icon.Object.Rect.SizeDelta = new Vector2(count < 5 ? 420 : 320);
            Place(icon.Object, slots[next++], count, item.BaseData.Rarity, m_row.GachaRevealFlow && item is not InventoryBox, item.BaseData);
        }
        if (m_luck.Grade > 0)
        {
            m_gradeText.Object.Active = true;
            m_gradeText.TextID = "MI_BOX_OPENING_GRADE_" + Math.Min(m_luck.Grade, 4).ToString(CultureInfo.InvariantCulture);
        }
        if (m_numberOfUnrevealedRewards == 0)
            End();
        if (msg.box_transient_idSpecified)
            InventoryController.Instance?.GetAndRemoveBoxOpenQueueResult(msg.box_transient_id);
    }

    private static BaseItemIcon? IconOf(InventoryItemBase item, int number) => item is InventoryPiece
        ? BaseItemIcon.Create(InventoryItemBase.Create(new Item { transient_id = item.TemporaryID, type = item.TypeID, stack_size = (uint)number })!)
        : BaseItemIcon.Create(item);

    private void Place(SceneObject reward, int slot, int count, int rarity, bool onCard, BaseRow row)
    {
        var at = GetCoordinates(slot, count);
        if (onCard)
        {
            var card = m_card.Copy(m_items).Require<UnrevealedGachaReward>();
            card.Object.Active = true;
            card.Prepare(reward, rarity, m_luck.IsLucky(row, rarity), count > 4 ? 320 : 420);
            card.OnReveal += RewardRevealed;
            m_unrevealedRewards.Add(card);
            m_numberOfUnrevealedRewards++;
            reward = card.Object;
        }
        var rect = reward.Rect;
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new Vector2(0.5f);
        rect.AnchoredPosition = at;
    }

    /// <summary>Where the i-th of so many rewards lies: round an ellipse from its lowest point.</summary>
    public static Vector2 GetCoordinates(int i, int count)
    {
        if (count == 1)
            return Vector2.Zero;
        var angle = (i + 0.5f) / count * MathF.Tau;
        var (kx, ky) = count >= 10 ? (1.6f, 1.2f) : count >= 5 ? (1, 0.8f) : (1f, 1f);
        return new Vector2(kx * MathF.Sin(angle) * 400, (count == 3 ? -140 : -40) - ky * MathF.Cos(angle) * 400);
    }

    private void RewardRevealed(UnrevealedGachaReward card)
    {
        card.OnReveal -= RewardRevealed;
        if (--m_numberOfUnrevealedRewards <= 0)
            End();
    }

    private void End()
    {
        m_closeButton.Active = true;
        WaitForSecondsResultsScreen.timeScale = 100;
    }

    public void OnPointerPress(PointerEvent e) { }

    public void OnPointerRelease(PointerEvent e)
    {
        if (GameTime.RealTime - e.PressTime <= LongestTap && Vector2.Distance(e.Position, e.PressPosition) <= WidestTap * Device.ScreenHeight)
            SkipToEnd();
    }

    private void SkipToEnd()
    {
        if (!m_canSkipToEnd)
            return;
        if (WaitForSecondsResultsScreen.timeScale < 100)
        {
            foreach (var card in m_unrevealedRewards)
                card.RevealReward(false);
            End();
            return;
        }
        foreach (var label in m_items.GetAllInChildren<PriceLabel>())
        {
            if (label.Cost is { } won)
                EffectController.Instance?.Spawn(won.Type, CanvasCameras.ToScreen(label.Transform.Position, null), (uint)won.Value);
        }
        DialogManager.Instance?.CloseCurrent();
    }
}
