/*
 * Fills a group with one tile for each price in a list, for the dialogs that show a shortage. The
 * old tiles are destroyed first, so Fill can be called again on the same group.
 */
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>Shows a missing resource with its amount.</summary>
public sealed class MissingTile : Behaviour
{
    [Bound] private PriceLabel m_amount = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private Graphic m_glow = null!;

    /// <summary>Creates a tile for each missing resource.</summary>
    public static void Fill(SceneObject group, IReadOnlyCollection<Price> missing)
    {
        group.DestroyChildren();
        // Up to two tiles use the wide template, three or more the narrow one.
        var template = Content.Load<SceneObject>(missing.Count > 2 ? "MissingTileNarrow" : nameof(MissingTile))!;
        foreach (var price in missing)
        {
            var tile = template.Copy(group).Require<MissingTile>();
            tile.Object.Active = true;
            tile.m_amount.Prepare(price, gain: true, overrideColor: true, largeIcon: true);
            // A resource without a row keeps the template's name and glow, but its amount is
            // already shown.
            if (StaticData.Resources.SingleOrDefault(row => row.ResourceID == price.Type) is not { } row)
                continue;
            tile.m_name.TextID = row.ResourceName;
            if (row.Rarity is { } rarity)
                tile.m_glow.Colour = ZorthColors.Rarity(rarity) with { A = tile.m_glow.Colour.A };
        }
    }
}
