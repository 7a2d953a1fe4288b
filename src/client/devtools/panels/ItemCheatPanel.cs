/*
 * Sends cheat requests to the server in two ways: in bulk by kind, rarity and evolution, or for
 * the one choice in the item drop-down. The toggles decide which rows SetupItemDropdown collects,
 * and m_dropdownItemRows links a choice back to its rows. Resources have their own drop-down,
 * whose order is that of StaticData.Resources. Nothing here changes the inventory itself; the
 * panel only sends messages.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.DevTools;

/// <summary>Lets a developer give the player things and set the amounts of resources.</summary>
public sealed class ItemCheatPanel : Behaviour
{
    private const uint MaxXp = 999999999, ItemsPerClick = 6;
    /// <summary>
    /// Joins a perk's name and its fitting group into one key, which is split again for the label.
    /// It must not occur in a name, or the label would be cut in the wrong place.
    /// </summary>
    private const char PerkGroupSeparator = '\u001F';

    [Bound] private Toggle m_items = null!;
    [Bound] private Toggle m_perks = null!;
    [Bound] private Toggle m_boxes = null!;
    [Bound] private Toggle m_maxLevel = null!;
    [Bound] private Toggle m_groupByName = null!;

    /// <summary>The first one stands for rarity 1.</summary>
    [Bound] private List<Toggle> m_rarities = [];
    [Bound] private List<Toggle> m_evos = [];
    [Bound] private DropDown m_itemDropdown = null!;
    [Bound] private DropDown m_resourceDropdown = null!;
    [Bound] private InputField m_resourceAmountToSet = null!;

    /// <summary>The rows behind each choice of the drop-down, in the same order.</summary>
    private readonly List<(string Key, List<BaseItemRow> Rows)> m_dropdownItemRows = [];

    protected override void OnCreate()
    {
        SetupItemDropdown();
        SetupResourceDropdown();
    }

    public IEnumerable<BaseItemRow> GetDropdownItems()
    {
        IEnumerable<BaseItemRow> rows = [];
        if (m_items.Value)
            rows = rows.Concat(StaticData.Items);
        if (m_boxes.Value)
            rows = rows.Concat(StaticData.ItemBoxes);
        if (m_perks.Value)
            rows = rows.Concat(StaticData.PerkItems);
        // Rows with the number 0 are never offered.
        return rows.Where(row => row.ID != 0);
    }

    /// <summary>
    /// Perks with the same name but different fitting groups get separate keys, so grouping doesn't
    /// mix them.
    /// </summary>
    public static string GroupKeyForItem(BaseItemRow row) => row is PerkItemRow perk ? $"{perk.ItemName}{PerkGroupSeparator}{perk.FittingGroup}" : row.Name;

    public void SetupItemDropdown()
    {
        // Options and rows are cleared and filled together, because CheatSpecificItems uses the
        // chosen position as an index into the rows.
        m_itemDropdown.ClearOptions();
        m_dropdownItemRows.Clear();
        if (m_groupByName.Value)
            m_dropdownItemRows.AddRange(GetDropdownItems().GroupBy(GroupKeyForItem).Select(group => (group.Key, group.ToList())));
        else
            m_dropdownItemRows.AddRange(GetDropdownItems().Select(row => (GroupKeyForItem(row), new List<BaseItemRow> { row })));
        m_itemDropdown.Add(m_dropdownItemRows.Select(pair =>
        {
            // A group can hold several numbers, so the number is shown only when each row has its
            // own entry. The icon is that of the first row in either case.
            var number = m_groupByName.Value ? "" : string.Create(CultureInfo.InvariantCulture, $"<b>{pair.Rows[0].ID}</b> ");
            var parts = pair.Key.Split(PerkGroupSeparator);
            return new DropDown.Option(() => number + Localization.Instance.Get(parts[0]) + (parts.Length > 1 ? $" [{parts[1]}]" : ""), SceneAssets.GetOrDefault<Sprite>(IconOf(pair.Rows[0])));
        }));
    }

    private static string? IconOf(BaseItemRow row) => row switch
    {
        ItemRow item => item.Icon,
        ItemBoxRow box => box.Icon,
        PerkItemRow perk => perk.Icon,
        _ => null,
    };

    private void SetupResourceDropdown()
    {
        m_resourceDropdown.ClearOptions();
        m_resourceDropdown.Add(StaticData.Resources
            .Select(row => new DropDown.Option(() => Localization.Instance.Get(row.ResourceName ?? ""), ZorthResources.GetLargeIcon(row.ResourceID) ?? ZorthResources.GetIcon(row.ResourceID))));
    }

    /// <summary>Updates the list when a kind of thing is switched on or off.</summary>
    public void OnKindClicked(bool value) => SetupItemDropdown();

    /// <summary>
    /// Without grouping the rarity and kind toggles are locked and only boxes are listed. Switching
    /// it on again unlocks them but doesn't bring back the earlier kinds.
    /// </summary>
    public void OnGroupByNameClicked(bool value)
    {
        foreach (var toggle in m_rarities.Append(m_items).Append(m_perks).Append(m_boxes))
            toggle.Interactable = value;
        if (!value)
        {
            m_items.Value = m_perks.Value = false;
            m_boxes.Value = true;
        }
        SetupItemDropdown();
    }

    /// <summary>
    /// Turns positions into numbers that start at 1, with 0 for a toggle that is off. Off, on, on
    /// gives 0, 2, 3, and the filter leaves 2 and 3.
    /// </summary>
    private static IEnumerable<uint> Chosen(List<Toggle> toggles) => toggles.Select((toggle, i) => toggle.Value ? (uint)i + 1 : 0).Where(number => number > 0);

    public void OnGiveClicked()
    {
        var message = new DebugCheatItems { items = m_items.Value, perks = m_perks.Value, boxes = m_boxes.Value };
        message.rarity.AddRange(Chosen(m_rarities));
        message.evo.AddRange(Chosen(m_evos));
        // Experience is sent only if items are among the chosen kinds.
        if (m_items.Value && m_maxLevel.Value)
            message.xp = MaxXp;
        RealtimeConnection.Send(message);
    }

    public void Close() => Object.Active = false;

    public void OnClearClicked() => RealtimeConnection.Send(new DebugClearInventory());

    public void CheatSpecificItems()
    {
        // A position outside the list yields a default pair whose Rows is null, so nothing is
        // sent.
        if (m_dropdownItemRows.ElementAtOrDefault(m_itemDropdown.Value).Rows is not { } rows)
            return;
        foreach (var row in rows)
        {
            // The rarity toggles count only while grouping is on, the evolution toggles for every
            // ItemRow. Rarity 1 reads the toggle at 0; a rarity or evolution without a toggle,
            // such as 0, gives null and the row is skipped.
            if (m_groupByName.Value && m_rarities.ElementAtOrDefault(row.Rarity - 1)?.Value != true || row is ItemRow item && m_evos.ElementAtOrDefault(item.Evolution - 1)?.Value != true)
                continue;
            var message = new DebugCheatItem { item_id = row.ID, num = ItemsPerClick };
            if (m_maxLevel.Value)
                message.xp = MaxXp;
            RealtimeConnection.Send(message);
        }
    }

    public void CheatResources()
    {
        // Works by position, so SetupResourceDropdown must add the resources in table order and
        // without gaps.
        if (StaticData.Resources.ElementAtOrDefault(m_resourceDropdown.Value) is not { } row)
            return;
        // Accepts digits alone: 0 is valid, while an empty text, a sign, a space or a number above
        // 4294967295 leads to the dialog.
        if (uint.TryParse(m_resourceAmountToSet.Text, NumberStyles.None, CultureInfo.InvariantCulture, out var amount))
        {
            RealtimeConnection.Send(new DebugCheatResource { resource = (uint)row.ResourceID, balance = amount });
            return;
        }
        var dialog = ConfirmationDialog.Create();
        dialog.SetText("Invalid amount, try again!");
        dialog.SetOkToClose();
        dialog.Show();
        m_resourceAmountToSet.Text = "";
    }
}
