using Zorth.Client.Items;
using Zorth.Engine;
using Zorth.Game;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

public sealed class TourTests
{
    private static readonly string[] s_languages = ["en", "de", "fr", "es", "fi"];
    private static readonly (int Width, int Height)[] s_shapes = [(1024, 768), (2560, 1080), (1440, 900), (1600, 900)];

    /// <summary>The chat's last line is shown as far as it goes; lists and the dive's gauge go on beyond their edge; materials lie over the store room.</summary>
    private static readonly string[] s_meantSo = ["Harbour/ChatLine/", "Offers/Posters/", "Dive/Chests/Gauge/", "Inset/Inventory/Materials"];

    /// <summary>The same way as in a window: what doesn't open, logs an error or can't be left by Escape is named. All on it can be clicked, and no text is cut or covered, in any language.</summary>
    [Fact]
    public void EveryScreenOfTheHarbourOpensCanBeReadAndIsLeft()
    {
        using var journey = new Journey(frameSeconds: 1 / 20f);
        // No account draws a wider one.
        journey.Server.Account.Get<Practice.ProfileState>().Tag = "WWWWWWWW";
        var unreadable = new List<string>();
        using var tour = new Tour(journey.Server, place =>
        {
            var (inventory, own) = (InventoryController.Instance!, InventoryController.Instance!.ActiveShip);
            // The harbour's strip of slots is at its longest.
            if (place == "harbour")
                inventory.ChooseShip(inventory.Items.Values.OfType<InventoryShip>().MaxBy(ship => ShipSlotsRow.GetSlotsForShip(ship.ShipData.IDText).Count)!.Context);
            unreadable.AddRange(Read(journey.Loop).Select(fault => $"{place}, {fault}"));
            inventory.ChooseShip(own);
        });
        journey.Until(() =>
        {
            tour.Step();
            return tour.HasEnded;
        }, "The end of the tour", 600);
        Assert.Empty(tour.Faults);
        Assert.Empty(unreadable);
    }

    /// <summary>No time passes meanwhile.</summary>
    private static List<string> Read(HeadlessLoop loop)
    {
        var seconds = loop.FrameSeconds;
        loop.FrameSeconds = 0;
        var found = new List<string>();
        foreach (var (width, height) in s_shapes)
        {
            loop.Resize(width, height);
            loop.Step();
            found.AddRange(ReachFaults.Find().Where(fault => !s_meantSo.Any(fault.Contains)).Select(fault => $"{width}x{height}: {fault}"));
            foreach (var language in s_languages.Reverse())
            {
                Localization.Instance.SetLocale(language, false);
                loop.Step();
                found.AddRange(TextFaults.Find().Where(fault => !s_meantSo.Any(fault.Contains)).Select(fault => $"{language}, {width}x{height}: {fault}"));
            }
        }
        loop.FrameSeconds = seconds;
        return found;
    }
}
