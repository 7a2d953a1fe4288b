/*
 * Puts the portrait of a badge level on an image, by way of that level's row in the badge table.
 * Small portraits come from the scene's shared assets; large ones are loaded through Content, and
 * their path is kept so that FreeImageIfNeeded can unload them.
 */
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Ui;

/// <summary>Shows the captain's portrait that belongs to a badge level.</summary>
public sealed class CaptainIcon : Behaviour
{
    [Bound] private Image m_icon = null!;
    private string? m_loadedIcon;

    public Image Image => m_icon;

    public void Prepare(uint badgeLevel, bool large = false)
    {
        // An unknown level leaves the picture as it was; two rows with the same level would throw.
        if (StaticData.BadgeLevels.Data.SingleOrDefault(row => row.BadgeLevel == badgeLevel) is not { } badge)
            return;
        var path = AssetPaths.CaptainIcons + badge.Icon;
        var sprite = large ? Content.Load<Sprite>(path) : SceneAssets.GetOrDefault<Sprite>(path);
        if (sprite == null)
        {
            Log.Error("Captain icon " + badge.Icon + " not found!");
            return;
        }
        // Null marks a shared sprite, which FreeImageIfNeeded then leaves alone.
        m_loadedIcon = large ? path : null;
        m_icon.Sprite = sprite;
    }

    /// <summary>Unloads a large portrait; small ones stay in the scene's shared assets.</summary>
    public void FreeImageIfNeeded()
    {
        if (m_loadedIcon == null)
            return;
        Content.Unload<Sprite>(m_loadedIcon);
        m_loadedIcon = null;
        m_icon.Sprite = null;
    }
}
