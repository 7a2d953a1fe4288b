/*
 * Handles emotes, likes, scenarios and box definitions that arrive as messages. Emotes and likes
 * carry ids, which are resolved through m_players and m_boats before an event is raised for the
 * listeners; a message with an unknown id raises none. Scenarios and boxes don't touch the
 * battle's state: they go into the scenario controller and the static tables.
 */
using Zorth.Engine;
using Zorth.Gacha;
using Zorth.Proto;
using Zorth.Tables;

namespace Zorth.Battle;

// What reaches the player in any map: fleet commands, new boxes, scripted battles.
public sealed partial class InstanceController
{
    private void OnEmote(Emote message)
    {
        if (!message.senderSpecified)
        {
            Log.Warning("Emote received without sender specified");
            return;
        }
        if (!m_players.TryGetValue(message.sender, out var sender))
        {
            Log.Warning($"Emote received for player which does not exist! ID: {message.sender}");
            return;
        }
        Boat? target = null;
        // The target is optional. Without one, target stays null and the emote is still shown,
        // with no target player. A ship that is named but unknown drops the whole emote.
        if (message.target_boatSpecified && !m_boats.TryGetValue(message.target_boat, out target))
        {
            Log.Warning($"Emote received for boat which does not exist! ID: {message.target_boat}");
            return;
        }
        ShowFleetCommand(sender, target?.Player, message);
    }

    public void ShowFleetCommand(Player source, Player? target, Emote emote) => OnFleetCommand.Invoke(source, target, emote);

    private void OnLikeEmote(LikeEmote message)
    {
        // Both players must be known, otherwise the like is dropped without a warning.
        if (m_players.TryGetValue(message.sender, out var sender) && message.likerSpecified && m_players.TryGetValue(message.liker, out var liker))
            OnFleetCommandLike.Invoke(sender, liker, message.sequence);
    }

    private void OnAddScenario(Scenario.AddScenario message)
    {
        // Scenarios are stored by id, so a later one with the same id replaces the earlier one.
        foreach (var scenario in message.scenarios)
            Meta.ScenarioController.Scenarios[scenario.id] = scenario;
    }

    private void OnBoxDefinitions(BoxDefinitions message)
    {
        // Rows of all definitions are gathered first, so that each table is updated once per
        // message and not once per box.
        var boxes = new List<ItemBoxRow>();
        var descriptions = new List<BoxUIDescriptionRow>();
        foreach (var definition in message.definitions)
        {
            var box = definition.item_box;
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
            // Texts are optional. Each load gets a new GUID as its name, so the texts of two boxes
            // never share one.
            if (!string.IsNullOrWhiteSpace(definition.localization_csv))
                Localization.Instance.Load(Guid.NewGuid().ToString(), _ => definition.localization_csv, true);
            foreach (var part in definition.box_ui_description)
            {
                // A count that the server left out becomes null and not "0", while a count of 1500
                // becomes "1500" in any system language.
                descriptions.Add(new BoxUIDescriptionRow
                {
                    IDText = part.id_text,
                    Icon = part.icon,
                    Rarity = part.rarity,
                    Count = part.countSpecified ? part.count.ToString(System.Globalization.CultureInfo.InvariantCulture) : null,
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
        // This runs after the loop, when the boxes' texts have been loaded. A message without
        // definitions passes two empty lists.
        ItemBoxRow.UpdateDynamicRows(StaticData.ItemBoxes, boxes);
        BoxUIDescriptionRow.UpdateDynamicRows(StaticData.BoxUIDescriptions, descriptions);
    }
}
