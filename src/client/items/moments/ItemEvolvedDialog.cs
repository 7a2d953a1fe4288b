/*
 * Plays an evolution that the item passed in already has. Prepare fills the dialog from the
 * evolved item, its materials and prices, and hides the studs of newly gained stages; Play lets
 * the layout place the materials, flies them into the item and then shows title, ribbon and new
 * studs. Meanwhile ItemUpdated watches the inventory, and if the item's row is no longer the one
 * kept in m_row, the dialog ends as refused.
 */
using System.Collections;
using System.Numerics;
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Animates an item's evolution: the materials fly into it, and its new stage appears.</summary>
public sealed class ItemEvolvedDialog : MomentDialog
{
    private const float MaterialSuckingPower = 3;

    [Bound] private Image m_shade = null!;
    [Bound] private SceneObject m_title = null!;
    [Bound] private Turntable m_turntable = null!;
    [Bound] private SceneObject m_thing = null!;
    [Bound] private SceneObject m_materials = null!;
    [Bound] private SceneObject m_materialTile = null!;
    [Bound] private ControlGroup m_flash = null!;
    [Bound] private SceneObject m_studs = null!;
    [Bound] private SceneObject m_stud = null!;
    [Bound] private Sprite? m_newStud;
    [Bound] private SceneObject m_ribbon = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private SceneObject m_joy = null!;
    private InventoryItem m_item = null!;
    /// <summary>
    /// The row at the time of Prepare, kept apart from m_item because the item's own row may change
    /// later; ItemUpdated compares the two.
    /// </summary>
    private ItemRow m_row = null!;

    /// <param name="old">The item as it was.</param>
    public static ItemEvolvedDialog Create(InventoryItem old, InventoryItem evolved, IReadOnlyList<InventoryItemBase> materials, IReadOnlyList<Price> prices)
    {
        var dialog = GetInstance<ItemEvolvedDialog>(DialogAssets.Require(nameof(ItemEvolvedDialog)));
        dialog.Prepare(old, evolved, materials, prices);
        return dialog;
    }

    private void Prepare(InventoryItem old, InventoryItem evolved, IReadOnlyList<InventoryItemBase> materials, IReadOnlyList<Price> prices)
    {
        (m_item, m_row) = (evolved, evolved.ItemData);
        m_shade.Colour = ZorthColors.Rarity(m_row.Rarity);
        m_turntable.Show(ItemIcon.LoadIcon(m_row)?.Model);
        m_name.SetTextAndArguments(m_row.Name);
        m_materials.DestroyChildren();
        foreach (var material in materials)
        {
            var icon = BaseItemIcon.Create(material)!;
            icon.DisableDragging();
            icon.SetClickAction(null);
            icon.Object.SetParent(m_materials);
        }
        foreach (var price in prices)
        {
            var tile = m_materialTile.Copy(m_materials);
            tile.Find("Icon")!.Require<Image>().Sprite = ZorthResources.GetLargeIcon(price.Type);
            tile.Find("Count")!.Require<Label>().Text = StringUtils.ToStringWithThousandSeparators(price.Value);
        }
        m_studs.DestroyChildren();
        // A stud is made for each stage reached. Going from stage 2 to 3, studs 1 and 2 are active
        // at once, while stud 3 gets the new sprite and stays inactive, which is the mark by which
        // Play finds it later.
        for (var stage = 1; stage <= m_row.Evolution; stage++)
        {
            var stud = m_stud.Copy(m_studs);
            stud.Active = stage <= old.ItemData.Evolution;
            if (!stud.Active)
                stud.Children[0].Require<Image>().Sprite = m_newStud;
        }
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen(InventoryController.OnItemUpdate, ItemUpdated);
    }

    private void ItemUpdated(InventoryItemBase item)
    {
        // Updates of other items are ignored, and so are those of this item that leave its row as
        // it was.
        if (item == m_item && m_item.ItemData != m_row)
            Refusal.End(this);
    }

    protected override IEnumerator Play()
    {
        m_title.Active = m_ribbon.Active = m_joy.Active = false;
        m_flash.Opacity = 0;
        m_materials.Active = true;
        m_materials.Require<HorizontalLayout>().Enabled = true;
        AudioPlayerWrapper.PostEvent("sfx/weapons/teslashield");
        yield return null;
        yield return null;
        // The layout has placed the materials; from now on they move freely.
        m_materials.Require<HorizontalLayout>().Enabled = false;
        yield return new WaitForSecondsResultsScreen(0.5f);

        // Read after the layout has run, or the flights would start from unplaced tiles. World
        // positions are used because the target belongs to another object than the materials'
        // parent.
        var movers = m_materials.Children.Select(child => (child.Transform, Start: child.Transform.Position)).ToList();
        var target = m_thing.Transform.ToWorld(new Vector3(m_thing.Rect.Rect.Centre, 0));
        // Runs for one scaled second. With the cube of t, a material at t = 0.5 has covered 0.125
        // of its way and has the scale 1 - 0.6 * 0.125 = 0.925; near the end the scale is about
        // 0.4.
        for (var t = 0f; t < 1; t += ScaledDelta)
        {
            foreach (var (mover, start) in movers)
            {
                mover.Position = Vector3.Lerp(start, target, MathF.Pow(t, MaterialSuckingPower));
                mover.LocalScale = new Vector3(1 - 0.6f * MathF.Pow(t, MaterialSuckingPower));
            }
            yield return null;
        }
        AudioPlayerWrapper.PostEvent("ui/quests/quest_claim_reward");
        m_materials.Active = false;
        m_title.Active = m_ribbon.Active = m_joy.Active = true;
        Pulse(m_thing.Transform, 1.3f);
        Pulse(m_title.Transform, 1.3f);
        StartRoutine(Flash());
        AudioPlayerWrapper.PostEvent(StarSound(0));
        AudioPlayerWrapper.PostEvent("sfx/weapons/teslabolt_launch");
        AudioPlayerWrapper.PostEvent("sfx/weapons/teslashield", SoundAction.StopAll);
        yield return new WaitForSecondsResultsScreen(0.5f);
        foreach (var stud in m_studs.Children.Where(stud => !stud.Active))
        {
            stud.Active = true;
            Pulse(stud.Children[0].Transform, 5);
        }
        yield return new WaitForSecondsResultsScreen(0.2f);
        AudioPlayerWrapper.PostEvent(StarSound(2));
        AudioPlayerWrapper.PostEvent("ships/ship_healed");
    }

    private IEnumerator Flash()
    {
        // Growing by 1.6 per scaled second, t reaches 1 after 0.625 seconds. The last opacity
        // drawn in the loop is still above 0, so it is set to 0 afterwards.
        for (var t = 0f; t < 1; t += ScaledDelta * 1.6f)
        {
            m_flash.Opacity = 1 - t;
            yield return null;
        }
        m_flash.Opacity = 0;
    }

    /// <summary>
    /// Play stops this sound itself when the materials have arrived; this covers a dialog that
    /// closes before that.
    /// </summary>
    protected override void OnDisable() => AudioPlayerWrapper.PostEvent("sfx/weapons/teslashield", SoundAction.StopAll);
}
