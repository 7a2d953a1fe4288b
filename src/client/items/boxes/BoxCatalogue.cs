/*
 * Takes each BoxDefinitions message that arrives and turns it into rows for two static tables, one
 * of boxes and one of the lines that describe their contents. OnCreate only registers the handler,
 * which keeps no state between messages. The handler gathers the rows of the whole message,
 * loading texts on the way, and hands over both lists at the end.
 */
using System.Globalization;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Gacha;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Adds boxes that the server defines while the game runs to those of the tables. Every map has one.</summary>
public sealed class BoxCatalogue : Behaviour
{
    protected override void OnCreate() => this.Listen<BoxDefinitions>(OnBoxDefinitions);

    private static void OnBoxDefinitions(BoxDefinitions message)
    {
        var boxes = new List<ItemBoxRow>();
        var descriptions = new List<BoxUIDescriptionRow>();
        foreach (var definition in message.definitions)
        {
            var box = definition.item_box;
            // IsDynamic lets BoxInfoDialog offer such a box without an owned item.
            // ContentDescription is the key with which the description lines are looked up later.
            boxes.Add(new ItemBoxRow
            {
                ID = box.id,
                IDText = box.id_text,
                Name = box.name,
                ContentDescription = box.content_description,
                Description = box.description,
                Icon = box.icon,
                Rarity = (int)box.rarity,
                BuyCurrency = box.buy_currency,
                BuyPrice = box.buy_price,
                InventoryNeed = box.inventory_need,
                IsResourceStack = box.is_resource_stack,
                MustOpen = box.must_open,
                GachaRevealFlow = box.gacha_reveal_flow,
                IsDynamic = true,
            });
            // A fresh GUID names each load, so the texts of two definitions never share a name.
            // The callback ignores its argument and returns the CSV itself.
            if (!string.IsNullOrWhiteSpace(definition.localization_csv))
                Localization.Instance.Load(Guid.NewGuid().ToString(), _ => definition.localization_csv, true);
            foreach (var part in definition.box_ui_description)
            {
                // Count stays null if the message has none, which LuckyTest reads as 1 and
                // BoxContent hides. The invariant culture matches the one LuckyTest parses with.
                descriptions.Add(new BoxUIDescriptionRow
                {
                    IDText = part.id_text,
                    Icon = part.icon,
                    Rarity = part.rarity,
                    Count = part.countSpecified ? part.count.ToString(CultureInfo.InvariantCulture) : null,
                    PreDescription = part.pre_description,
                    Description = part.description,
                    GachaDescription = part.gacha_description,
                    Probability_R1 = part.probability_r1,
                    Probability_R2 = part.probability_r2,
                    Probability_R3 = part.probability_r3,
                    Probability_R4 = part.probability_r4,
                    Probability_R5 = part.probability_r5,
                });
            }
        }
        ItemBoxRow.UpdateDynamicRows(StaticData.ItemBoxes, boxes);
        BoxUIDescriptionRow.UpdateDynamicRows(StaticData.BoxUIDescriptions, descriptions);
    }
}
