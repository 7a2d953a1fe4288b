using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Shows the items and resources that are missing for an item's next stage and can't be bought for pearls.</summary>
public sealed class MissingEvolutionRequirementsDialog : Dialog
{
    [Bound] private EvolutionRequirement m_requirementPrefab = null!;
    [Bound] private SceneObject m_layout = null!;

    /// <param name="items">The ids of the missing items; an id occurs as often as the item is missing.</param>
    /// <param name="resources">The missing amounts.</param>
    public static MissingEvolutionRequirementsDialog Create(IEnumerable<string> items, IEnumerable<Price> resources)
    {
        var dialog = GetInstance<MissingEvolutionRequirementsDialog>(DialogAssets.Require(nameof(MissingEvolutionRequirementsDialog)));
        dialog.m_layout.DestroyImmediateChildren();
        EvolutionRequirement Add() => dialog.m_requirementPrefab.Object.Copy(dialog.m_layout).Require<EvolutionRequirement>();
        foreach (var missing in items.CountBy(id => id))
            Add().PrepareItem(BaseItemRow.GetRow<BaseItemRow>(missing.Key)!.ID, 0, missing.Value);
        foreach (var price in resources)
            Add().PrepareResource(price with { Value = price.Value + ZorthResources.Get(price.Type) });
        return dialog;
    }
}
