/*
 * Logs a page's opening and closing, with the seconds between them. m_openTime links the two: it
 * stays null until Enter has passed its wait, so a page disabled before that logs no closing.
 */
using System.Collections;
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Platform;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Meta.Shops;

/// <summary>Logs when the player opens and closes a page of the shop.</summary>
public sealed class ShopAnalytics : Behaviour
{
    private double? m_openTime;
    private string m_source = "";

    private static string Pearls => ZorthResources.Get(ResourceType.Type.HC).ToString(CultureInfo.InvariantCulture);

    protected override void OnEnable() => StartRoutine(Enter());

    private IEnumerator Enter()
    {
        // Source is read after this wait, so a value set just after the page was enabled still
        // counts.
        yield return null;
        m_openTime = GameTime.RealTime;
        m_source = GetInParents<IAPShopDialog>()?.Source ?? "";
        Analytics.Log("shop_entered", new Dictionary<string, string> { ["pearl_balance"] = Pearls, ["source"] = m_source, ["page"] = Object.Name }, true);
    }

    protected override void OnDisable()
    {
        if (m_openTime is not { } since)
            return;
        m_openTime = null;
        // The time has at most one decimal: 12.34 seconds become 12.3, and 12 stay 12.
        Analytics.Log("shop_closed", new Dictionary<string, string>
        {
            ["shopping_time"] = (GameTime.RealTime - since).ToString("0.#", CultureInfo.InvariantCulture),
            ["pearl_balance"] = Pearls,
            ["source"] = m_source,
            ["page"] = Object.Name,
        }, true);
    }
}
