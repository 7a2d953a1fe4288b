/*
 * Creates a label for each resource of the two material classes once, in OnCreate, and writes the
 * player's amounts into them whenever it is enabled. The dictionary links both steps, so the
 * labels have to exist before OnEnable can fill them. Escape closes the list by deactivating its
 * object.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shipyard;

/// <summary>Lists the player's materials for upgrading and evolving items. It isn't updated while it is open.</summary>
public sealed class MaterialsInventory : Behaviour
{
    [Bound] private SceneObject m_upgradeMaterialPrefab = null!;
    [Bound] private SceneObject m_evolutionMaterialPrefab = null!;
    [Bound] private SceneObject m_upgradeMaterials = null!;
    [Bound] private SceneObject m_evolutionMaterials = null!;
    private readonly Dictionary<ResourceType.Type, PriceLabel> m_labels = [];

    protected override void OnCreate()
    {
        Make(ResourcesRow.ResourceClass.UPGRADE_MATERIAL, m_upgradeMaterialPrefab, m_upgradeMaterials);
        Make(ResourcesRow.ResourceClass.EVOLVE_MATERIAL, m_evolutionMaterialPrefab, m_evolutionMaterials);
    }

    private void Make(ResourcesRow.ResourceClass kind, SceneObject template, SceneObject parent)
    {
        // Ordinal sorting by the type's name keeps the order independent of the device's language.
        foreach (var type in StaticData.Resources.Where(row => row.Class == kind).Select(row => row.ResourceID).OrderBy(type => type.ToString(), StringComparer.Ordinal))
            m_labels[type] = template.Copy(parent, type.ToString()).GetInChildren<PriceLabel>(true)!;
    }

    protected override void OnEnable()
    {
        this.TakeKeys();
        // Materials that the player has none of stay in the list with their icon.
        foreach (var (type, label) in m_labels)
            label.Prepare(ZorthResources.Get(type), type, overrideColor: true, showIconWhenZero: true);
    }

    protected override void OnUpdate()
    {
        if (ScreenKeys.UseEscape(this))
            Object.Active = false;
    }
}
