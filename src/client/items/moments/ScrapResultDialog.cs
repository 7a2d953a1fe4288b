/*
 * Shows a thing until the server's result of scrapping it is known, then opens it and hands the
 * yield to the reward table. Create fills the dialog and resets its state, OnSalvageItem stores
 * the result in m_result, and the routine started by Begin waits for it. Presses go to the table,
 * and a short tap makes it skip to its end.
 */
using System.Collections;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Client.Items;

/// <summary>Shows a thing being scrapped, and then what it yielded, on cards that the player turns.</summary>
public sealed class ScrapResultDialog : Dialog, IPointerPress, IPointerRelease
{
    private const double MaxTapSeconds = 0.5;
    private const float MaxTapDistance = 0.05f, MinSeconds = 0.5f;

    [Bound] private RewardTable m_rewards = null!;
    [Bound] private SceneObject m_iconRoot = null!;
    [Bound] private SceneObject m_light = null!;
    [Bound] private Animator m_openAnimation = null!;
    private InventoryItemBase m_item = null!;
    private SalvageItemResult? m_result;
    private bool m_isOpen;

    public static ScrapResultDialog Create(InventoryItemBase item)
    {
        var dialog = GetInstance<ScrapResultDialog>(DialogAssets.Require(nameof(ScrapResultDialog)));
        (dialog.m_item, dialog.m_result, dialog.m_isOpen) = (item, null, false);
        dialog.m_rewards.Prepare(true, item.Scrap?.ContentDescription);
        dialog.m_iconRoot.DestroyChildren();
        dialog.m_light.DestroyChildren();
        BaseItemIcon.LoadGlowEffect(item.BaseData.Rarity, 900)?.SetParent(dialog.m_light);
        if (BaseItemIcon.Create(item) is { } icon)
        {
            icon.DisableDragging();
            icon.SetClickAction(null);
            icon.FillInto(dialog.m_iconRoot);
        }
        return dialog;
    }

    protected override void OnEnable()
    {
        this.Listen(InventoryController.OnSalvaged, OnSalvageItem);
        // Sets the animator from m_isOpen, so that a dialog enabled again after opening is shown
        // open.
        m_openAnimation.SetBool("Open", m_isOpen);
    }

    public override void Begin() => StartRoutine(Open());

    private void OnSalvageItem(SalvageItemResult msg) => m_result ??= msg;

    private IEnumerator Open()
    {
        // The thing is shown for half a second even if the result is there already; a result that
        // takes longer is awaited after that.
        yield return new WaitForSecondsResultsScreen(MinSeconds);
        yield return Wait.Until(() => m_result != null);
        var result = m_result!;
        // An empty result alone is no refusal: if the thing has left the inventory, the dialog
        // opens with nothing to show.
        if (result.transient_id.Count + result.resources.Count == 0 && InventoryController.Instance?.Items.ContainsKey(m_item.TemporaryID) == true)
        {
            // The player still has the thing: the server has refused.
            Pop();
            Refusal.Tell();
            yield break;
        }
        m_isOpen = true;
        m_openAnimation.SetBool("Open", true);
        m_light.DestroyChildren();
        BaseItemIcon.LoadOpenEffect(m_item.BaseData.Rarity)?.SetParent(m_light);
        m_rewards.Show(result.transient_id, result.resources);
    }

    public void OnPointerPress(PointerEvent e) => m_rewards.OnPressed();

    public void OnPointerRelease(PointerEvent e)
    {
        // A tap lasts at most 0.5 seconds and moves at most 5% of the screen's height, 54 on a
        // height of 1080; a longer press or a drag skips nothing.
        if (GameTime.RealTime - e.PressTime <= MaxTapSeconds && Vector2.Distance(e.Position, e.PressPosition) <= MaxTapDistance * Device.ScreenHeight)
            m_rewards.SkipToEnd();
    }
}
