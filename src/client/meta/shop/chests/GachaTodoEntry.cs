/*
 * Shows one harbour chest as an entry of the to-do list. ShopController creates it when the chest
 * first arrives and calls Prepare(Chest) on later messages; that stores the chest and leaves the
 * drawing to Prepare(), which can run again without new data. Changes to the player's resources
 * redraw only the price progress.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;
using Chest = Zorth.Proto.Gacha;

namespace Zorth.Client.Meta.Shops;

/// <summary>A chest in the harbour's list. Shows how much of its price the player has, or when it can be opened.</summary>
public sealed class GachaTodoEntry : TodoEntry
{
    [Bound] private SceneObject m_text = null!;
    [Bound] private SceneObject m_iconRoot = null!;
    [Bound] private SceneObject m_priceProgressBar = null!;
    [Bound] private Gauge m_saved = null!;
    [Bound] private Label m_savedText = null!;
    [Bound] private SceneObject m_countdownText = null!;
    [Bound] private CountdownTimer m_countdownTimer = null!;
    [Bound] private TextLocalizer m_name = null!;
    /// <summary>
    /// The same object that ShopController keeps and updates in place; null until Prepare(Chest)
    /// has run.
    /// </summary>
    private Chest? m_gacha;
    private BaseItemIcon? m_icon;

    public static GachaTodoEntry Create(Chest gacha)
    {
        var entry = Content.Load<SceneObject>(nameof(GachaTodoEntry))!.CopyDetached().Require<GachaTodoEntry>();
        entry.Prepare(gacha);
        return entry;
    }

    public void Prepare(Chest gacha)
    {
        (m_gacha, Priority) = (gacha, 0);
        Prepare();
    }

    public override void Prepare()
    {
        if (m_gacha is not { } gacha)
            return;
        m_iconRoot.DestroyChildren();
        // Cleared before the lookup, so that a chest without a row for this level doesn't react to
        // clicks with an icon that was just destroyed.
        m_icon = null;
        var level = Captain.Level;
        // Both level bounds are inclusive: with rows for 1 to 5 and 6 to 10, level 5 takes the
        // first. The ranges of one chest must not overlap, or SingleOrDefault throws.
        if (StaticData.GachaUIDescriptions.SingleOrDefault(row => row.ID == gacha.id && row.MinLevel <= level && level <= row.MaxLevel) is not { } row)
        {
            Log.Warning($"No table describes chest {gacha.id} for level {level}");
            return;
        }
        m_icon = BaseItemIcon.Create(row.BoxID);
        m_icon?.DisableDragging();
        m_icon?.SetClickAction(OnClick);
        m_icon?.ShowPictureOnly();
        m_icon?.FillInto(m_iconRoot);
        m_name.TextID = row.Name;
        m_countdownText.Active = m_countdownTimer.Object.Active = !gacha.available;
        if (!gacha.available)
            m_countdownTimer.TargetFrame = gacha.available_at;
        ShowPriceProgress();
    }

    protected override void OnEnable() => this.Listen(ZorthResources.OnChanged, _ => ShowPriceProgress());

    /// <summary>Shows how much of the price the player has. Once that is enough, shows a text instead.</summary>
    private void ShowPriceProgress()
    {
        if (m_gacha is not { } gacha)
            return;
        var price = ShopController.PriceOf(gacha);
        // Capped at the price: a player with 250 sees "100 / 100" for a price of 100.
        var saved = Math.Min(price.Value, ZorthResources.Get(price.Type));
        // With 40 of 100 the bar shows at 0.4, and with 100 the text replaces it. A chest that
        // isn't available shows neither, only its countdown.
        m_text.Active = gacha.available && saved >= price.Value;
        m_priceProgressBar.Active = gacha.available && saved < price.Value;
        // A free chest counts as fully saved, which also avoids dividing zero by zero.
        m_saved.Value = price.Value == 0 ? 1 : (float)saved / price.Value;
        m_savedText.Text = $"{saved} / {price.Value}";
    }

    public override IEnumerator AnimateProgress()
    {
        yield break;
    }

    public void OnClick()
    {
        // The callback keeps only the id, so each call looks up the chest's terms as they are
        // then.
        if (m_icon is BoxIcon box && m_gacha is { id: var id })
            BoxInfoDialog.Create(box, ItemInfoDialog.Mode.Gacha, () => ShopController.TermsOf(id)).Show();
    }
}
