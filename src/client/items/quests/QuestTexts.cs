using Zorth.Client.Ui;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Builds the texts that describe a quest's objectives.</summary>
public static class QuestTexts
{
    /// <summary>The name of an objective's condition: an item's rarity and name, or the text with that id.</summary>
    public static string GetConditionName(string? name) => name switch
    {
        null or "" => "",
        _ when BaseItemRow.GetRow<ItemRow>(name) is { } item => $"{Localization.Instance.Get(ItemInfoDialog.GetRarityName(item.Rarity))} {Localization.Instance.Get(item.Name)}",
        _ => Localization.Instance.Get(name) ?? "",
    };

    /// <summary>Writes an objective into a label: its count, its condition, and the factor by which a bonus counts.</summary>
    public static void SetObjective(this TextLocalizer text, QuestObjective objective) => text.SetTextAndArguments(
        objective.Description, StringUtils.ToStringWithThousandSeparators((int)objective.Count), new LocalizedText(() => GetConditionName(objective.ConditionName)), objective.BonusMultiplier ?? 1);

    public static string Progress(uint have, uint need) =>
        $"{StringUtils.ToStringWithThousandSeparators((ulong)have)} / {StringUtils.ToStringWithThousandSeparators((ulong)need)}";
}
