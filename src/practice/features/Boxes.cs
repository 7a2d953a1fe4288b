using System.Globalization;
using Zorth.Data;
using Zorth.Proto;
using Zorth.Tables;

namespace Zorth.Practice;

/// <summary>Opens the player's boxes: each gives what its description shows.</summary>
public sealed class Boxes : Feature
{
    private ILookup<string, BoxLine>? m_lines;

    protected internal override void Start() => On<OpenItem>(message => Open(message.transient_id));

    private void Open(uint id)
    {
        var hold = Get<Hold>();
        var result = new OpenResult { box_transient_id = id };
        if (hold.Cargo.Find(id) is { } box && BaseItemRow.GetRow<ItemBoxRow>(box.Type) is { } row)
        {
            hold.Take(box);
            m_lines ??= new DataTable<BoxLine>(Server.Files.GetText("box_ui_descriptions")).ToLookup(line => line.IDText);
            var level = CaptainCurve.CaptainLevel(Account.Get<Profile>().Xp);
            var things = new List<uint>();
            foreach (var line in m_lines[row.ContentDescription ?? ""])
            {
                if (line.MinLevel is null || level >= line.MinLevel)
                    Unpack(line, things, result.resources);
            }
            if (things.Count > 0)
                result.transient_id.AddRange(hold.Give(things).Select(thing => thing.Id));
            Get<Wallet>().SendBalances();
        }
        // Also for a box that isn't there: the client waits for it.
        Send(result);
    }

    private void Unpack(BoxLine line, List<uint> things, List<Resource> resources)
    {
        var count = int.TryParse(line.Count, NumberStyles.None, CultureInfo.InvariantCulture, out var number) ? number : 1;
        switch (line.Grant)
        {
            case "ITEM":
                things.Add(Draw(StaticData.Items.Where(item => item is { Evolution: 1, ObsoleteItem: not true, SlotCategory: not (null or "COSMETIC") }), line));
                break;
            case "PERK":
                things.Add(Draw(StaticData.PerkItems, line));
                break;
            case "EXACT":
                things.AddRange(Enumerable.Repeat(BaseItemRow.GetRow<BaseItemRow>(line.Icon!)!.ID, count));
                break;
            case "SHIP_PIECE" when NextShipPiece() is { } piece:
                Add(piece);
                break;
            case null when Enum.TryParse<ResourceType.Type>(line.Icon, out var resource):
                Add(resource);
                break;
        }

        void Add(ResourceType.Type type)
        {
            Get<Wallet>().Add(type, count);
            resources.Add(new Resource { type = type, amount = (uint)count });
        }
    }

    /// <summary>Pieces go to the first ship that the player lacks.</summary>
    private ResourceType.Type? NextShipPiece() => StaticData.Resources.FirstOrDefault(row =>
        !string.IsNullOrEmpty(row.ShipID) && BaseItemRow.GetRow<ShipRow>(row.ShipID) is { } ship && !Get<Hold>().Cargo.Things.Exists(thing => thing.Type == ship.ID))?.ResourceID;

    private uint Draw(IEnumerable<BaseItemRow> from, BoxLine line)
    {
        var dice = Session.Dice.NextSingle();
        var rarity = 1;
        foreach (var odds in line.Odds)
        {
            if (dice < odds)
                break;
            dice -= odds;
            rarity++;
        }
        var choice = from.Where(row => row.Rarity == Math.Min(rarity, 5)).ToList();
        return choice[Session.Dice.Next(choice.Count)].ID;
    }
}
