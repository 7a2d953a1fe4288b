using Zorth.Client.Ui;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>What a quest asks for, in words.</summary>
public static class QuestTexts
{
    /// <summary>An item by rarity and name; anything else by its text.</summary>
    public static string GetConditionName(string? name) => name switch
    {
        null or "" => "",
        _ when BaseItemRow.GetRow<ItemRow>(name) is { } item => $"{Localization.Instance.Get(ItemInfoDialog.GetRarityName(item.Rarity))} {Localization.Instance.Get(item.Name)}",
        _ => Localization.Instance.Get(name) ?? "",
    };

    /// <summary>Some objectives tell as well how many times something counts that helps.</summary>
    public static void SetObjective(this TextLocalizer text, QuestObjective objective) => text.SetTextAndArguments(
        objective.Description, StringUtils.ToStringWithThousandSeparators((int)objective.Count), new LocalizedText(() => GetConditionName(objective.ConditionName)), objective.BonusMultiplier ?? 1);

    public static string Progress(uint have, uint need) =>
        $"{StringUtils.ToStringWithThousandSeparators((ulong)have)} / {StringUtils.ToStringWithThousandSeparators((ulong)need)}";
}
