/*
 * Runs one coroutine that hides text and picture, waits until the captain is known, filters the
 * tips once and then cycles through them for good. Level, guild and ship ownership are read at
 * that single moment, so later changes don't alter the list until the component is enabled again.
 * Remove destroys the whole object from outside.
 */
using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Startup;

/// <summary>Shows tips that suit the player's level, ten seconds each, in random order.</summary>
public sealed class LoadingTips : SingletonBehaviour<LoadingTips>
{
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private Image m_image = null!;

    public static void Remove()
    {
        if (Instance.IsAlive())
            Instance.Object.Destroy();
    }

    protected override void OnStart()
    {
        // Only a root object is kept across scenes; one with a parent shares its parent's fate.
        if (Object.Parent == null)
            Object.KeepAcrossScenes();
    }

    protected override void OnEnable() => StartRoutine(ShowTips());

    private IEnumerator ShowTips()
    {
        m_text.TextID = "";
        m_image.Object.Active = false;
        yield return Wait.Until(() => Captain.IsKnown);
        var (inGuild, allShips) = (Account.Current.IsInGuild, InventoryController.Instance?.HasAllShips() == true);
        var tips = StaticData.LoadingTips.Where(tip =>
            (tip.MinLevel == null || Captain.Level >= tip.MinLevel)
            && (tip.MaxLevel == null || Captain.Level <= tip.MaxLevel)
            && (tip.IsInGuild == null || tip.IsInGuild == inGuild)
            && (tip.HasBuyableShip == null || tip.HasBuyableShip == !allShips)).ToList();
        while (true)
        {
            tips.Shuffle();
            foreach (var tip in tips)
            {
                m_text.TextID = tip.TextID;
                var icon = tip.Icon == null ? null : SceneAssets.Get<Sprite>(tip.Icon);
                m_image.Sprite = icon;
                m_image.Object.Active = icon != null;
                yield return Wait.Seconds(10);
            }
            // Lets a frame pass even when no tip matched; otherwise the endless loop would never
            // yield and the game would hang.
            yield return null;
        }
    }
}
