/*
 * Plays the scene in which pieces and prices turn into one result. Create copies a tile for each
 * piece and fitting price into m_materials and subscribes to the combine event; Play then holds
 * the scene until OnCombineStackResult has stored an answer in m_answer. An empty answer closes
 * the dialog as refused, and a filled one runs FlyIn, Unveil and Flash. The dialog has to be
 * created before the answer is raised, since an earlier one isn't heard and Play would wait on.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;
using Vector2 = System.Numerics.Vector2;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Items;

/// <summary>Animates the combining of pieces: they wait round an unknown item until the server has answered, then fly into it, and it is revealed.</summary>
public sealed class ItemCombinedDialog : MomentDialog
{
    private const float MaterialMovingInterval = 0.35f, MaterialMovingTiming = 1.6f, MaterialSuckingPower = 3, LevelUpAnimationScale = 1.3f;
    /// <summary>
    /// Half the width, and the height, of the arc on which PlaceOf puts the pieces. The tilt of a
    /// piece and the starting point of the prices are derived from it too.
    /// </summary>
    private static readonly Vector2 s_arc = new(1000, 540);

    [Bound] private Image m_shade = null!;
    [Bound] private SceneObject m_materials = null!;
    [Bound] private SceneObject m_pieceTile = null!;
    [Bound] private SceneObject m_priceTile = null!;
    [Bound] private SceneObject m_result = null!;
    [Bound] private ControlGroup m_resultBody = null!;
    [Bound] private Image m_ground = null!;
    [Bound] private Image m_icon = null!;
    [Bound] private Sprite? m_notKnownIcon;
    [Bound] private ControlGroup m_flash = null!;
    [Bound] private SceneObject m_ribbon = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_rarity = null!;
    [Bound] private SceneObject m_joy = null!;
    private InventoryPiece m_item = null!;
    private CombineStackResult? m_answer;

    public static ItemCombinedDialog Create(InventoryPiece piece)
    {
        var dialog = GetInstance<ItemCombinedDialog>(DialogAssets.Require(nameof(ItemCombinedDialog)));
        dialog.Prepare(piece);
        return dialog;
    }

    private void Prepare(InventoryPiece piece)
    {
        (m_item, m_answer) = (piece, null);
        // Not with Listen: the answer may arrive before the dialog is active, while others cover it.
        InventoryController.OnCombined.AddListener(OnCombineStackResult);
        m_materials.DestroyImmediateChildren();
        var (data, whole) = (piece.PieceData, PieceIcon.WholeOf(piece.PieceData));
        for (var i = 0; i < data.StackSize; i++)
        {
            var tile = m_pieceTile.Copy(m_materials);
            tile.Find("Picture")!.Require<Image>().Sprite = SceneAssets.GetOrDefault<Sprite>(whole?.Icon);
            tile.Rect.AnchoredPosition = PlaceOf(i, data.StackSize);
            // The tilt follows from the place just set: a piece at x = -1000 gets 14, one at the
            // top 0 and one at x = 1000 gets -14.
            tile.Transform.LocalAngles = new Vector3(0, 0, -tile.Rect.AnchoredPosition.X / s_arc.X * 14);
        }
        // Prices other than money fly in too, after the pieces.
        foreach (var price in data.Prices.Where(price => price.Type is not (ResourceType.Type.SC_CREW or ResourceType.Type.SC_ITEM or ResourceType.Type.HC)))
        {
            var tile = m_priceTile.Copy(m_materials);
            tile.Find("Icon")!.Require<Image>().Sprite = ZorthResources.GetLargeIcon(price.Type) ?? ZorthResources.GetIcon(price.Type);
            tile.Find("Count")!.Require<Label>().Text = StringUtils.ToStringWithThousandSeparators(price.Value);
            tile.Rect.AnchoredPosition = new Vector2(0, -s_arc.Y);
        }
    }

    /// <summary>The position of a piece on an arc from the left over the top to the right.</summary>
    private static Vector2 PlaceOf(int i, int count)
    {
        // Three pieces get the angles π, π/2 and 0, which gives (-1000, 0), (0, 540) and (1000,
        // 0). A single piece is handled apart because i / (count - 1f) would be 0 / 0, which is
        // NaN; it lies at the left end.
        var angle = MathF.PI * (count < 2 ? 1 : 1 - i / (count - 1f));
        return new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * s_arc;
    }

    private void OnCombineStackResult(CombineStackResult msg)
    {
        // The first answer is kept, and listening ends with it, so a later combination can't
        // change what is being shown.
        m_answer ??= msg;
        InventoryController.OnCombined.RemoveListener(OnCombineStackResult);
    }

    protected override IEnumerator Play()
    {
        m_materials.Active = true;
        m_ribbon.Active = m_joy.Active = false;
        m_icon.Sprite = m_notKnownIcon;
        m_ground.Colour = m_shade.Colour = ZorthColors.Rarity(m_item.PieceData.Rarity);
        (m_resultBody.Opacity, m_flash.Opacity) = (0.55f, 0);
        AudioPlayerWrapper.PostEvent("sfx/weapons/teslashield");
        yield return Wait.Until(() => m_answer != null);
        var answer = m_answer!;
        // An answer with neither items nor resources is a refusal: the dialog closes and the
        // player is told, before any piece has moved.
        if (answer.transient_id.Count + answer.resources.Count == 0)
        {
            Pop();
            Refusal.Tell();
            yield break;
        }
        WaitForSecondsResultsScreen.timeScale = 1;
        yield return new WaitForSecondsResultsScreen(0.5f);
        yield return FlyIn();
        m_materials.Active = false;
        Unveil(answer);
        Pulse(m_result.Transform, LevelUpAnimationScale);
        StartRoutine(Flash());
        AudioPlayerWrapper.PostEvent(StarSound(2));
        AudioPlayerWrapper.PostEvent("sfx/weapons/teslabolt_launch");
        AudioPlayerWrapper.PostEvent("sfx/weapons/teslashield", SoundAction.StopAll);
        yield return new WaitForSecondsResultsScreen(0.4f);
    }

    /// <summary>
    /// Tile i sets off at t = 0.35 * i and arrives when t is 1 higher. With t growing by 1.6 per
    /// scaled second, a flight takes 0.625 seconds and the next tile follows about 0.22 seconds
    /// later. Tiles have to be active on entry: an inactive one is skipped without being counted,
    /// and the loop ends when all are counted.
    /// </summary>
    private IEnumerator FlyIn()
    {
        var movers = m_materials.Children.Select(tile => (Tile: tile, Start: tile.Rect.AnchoredPosition)).ToList();
        var arrived = 0;
        for (var t = 0f; arrived < movers.Count; t += ScaledDelta * MaterialMovingTiming)
        {
            foreach (var (i, (tile, start)) in movers.Index())
            {
                var way = Math.Clamp(t - MaterialMovingInterval * i, 0, 1);
                if (!tile.Active)
                    continue;
                // Positions shrink towards the origin, slowly at first: at way = 0.5 the tile
                // still has 1 - 0.125 = 0.875 of its distance.
                tile.Rect.AnchoredPosition = start * (1 - MathF.Pow(way, MaterialSuckingPower));
                if (way < 1)
                    continue;
                tile.Active = false;
                AudioPlayerWrapper.PostEvent("ships/ship_healed", SoundAction.Play, 0.8f + 0.1f * arrived++, Object);
                Pulse(m_result.Transform, 1.1f, 0.1f);
            }
            yield return null;
        }
    }

    private void Unveil(CombineStackResult answer)
    {
        m_resultBody.Opacity = 1;
        m_ribbon.Active = m_joy.Active = true;
        m_rarity.TextID = "";
        // The made item is looked up by the first id and must be in the inventory by now. If it
        // isn't there, the first resource is shown; with neither, the unknown icon stays.
        if (answer.transient_id.Count > 0 && InventoryController.Instance?.Items.GetValueOrDefault(answer.transient_id[0]) is { } made)
        {
            m_icon.Sprite = SceneAssets.GetOrDefault<Sprite>((made.BaseData as ItemRow)?.Icon);
            m_ground.Colour = ZorthColors.Rarity(made.BaseData.Rarity);
            m_name.SetTextAndArguments(made.BaseData.Name);
            m_rarity.TextID = Rarities.NameOf(made.BaseData.Rarity);
            m_rarity.Text.Colour = ZorthColors.ForText(ZorthColors.Rarity(made.BaseData.Rarity));
        }
        else if (answer.resources is [var won, ..])
        {
            m_icon.Sprite = ZorthResources.GetLargeIcon(won.type);
            m_name.SetTextAndArguments("RESOURCE_" + won.type);
        }
    }

    private IEnumerator Flash()
    {
        for (var t = 0f; t < 1; t += ScaledDelta)
        {
            m_flash.Opacity = 1 - t;
            yield return null;
        }
        m_flash.Opacity = 0;
    }

    /// <summary>Hurries the animation, but only once the server has answered.</summary>
    protected override void Hurry()
    {
        if (m_answer != null)
            base.Hurry();
    }

    protected override void OnDisable() => AudioPlayerWrapper.PostEvent("sfx/weapons/teslashield", SoundAction.StopAll);

    /// <summary>
    /// Covers a dialog that goes before the answer has come; after an answer the listener is gone
    /// already.
    /// </summary>
    protected override void OnDestroy() => InventoryController.OnCombined.RemoveListener(OnCombineStackResult);
}
