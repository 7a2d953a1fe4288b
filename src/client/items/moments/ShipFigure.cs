using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Builds models of ships that are only looked at: the hull with its skin and a weapon, without the behaviour of a ship in battle.</summary>
public static class ShipFigure
{
    private const string DefaultWeapon = "weapons/Cannon_1";
    private const string DefaultShip = "ships/Shooter";

    /// <summary>Starts to build the models of all ships and weapons on another thread, so that the game doesn't stall when one is first shown.</summary>
    public static void BuildAhead()
    {
        var prefabs = StaticData.Ships.Select(row => row.Prefab).Concat(StaticData.Items.Select(row => row.Prefab)).OfType<string>().Where(prefab => prefab != "").Distinct().ToList();
        Task.Run(() =>
        {
            foreach (var prefab in prefabs)
                Content.Load<SceneObject>(prefab)?.GetInChildren<ModelRenderer>(true)?.BuildAhead();
        });
    }

    public static SceneObject Make(ShipRow row, string? weapon)
    {
        var template = ResourcesCache.Load<SceneObject>(row.Prefab) ?? ResourcesCache.Load<SceneObject>(DefaultShip)!;
        var figure = new SceneObject("Figure");
        figure.AddComponent<ModelRenderer>(hull => hull.Model = template.GetInChildren<ModelRenderer>(true)!.Model);
        figure.AddComponent<ShipSkinHelperComponent>().Initialize(row);
        if (weapon != null)
            LoadWeapon(weapon, figure);
        return figure;
    }

    /// <summary>Puts a weapon's model on a hull and returns it. Null, with a warning, if the hull has no place for one.</summary>
    public static SceneObject? LoadWeapon(string? name, SceneObject hull)
    {
        // The hull isn't in the scene yet, so its nodes have to be created first.
        foreach (var part in hull.GetAllInChildren<ModelRenderer>(true))
            part.PlaceNodes();
        if (hull.FindRecursive("Weapon") is not { } place)
        {
            Log.Warning($"{hull.Name} has no \"Weapon\"");
            return null;
        }
        var weapon = ResourcesCache.Load<SceneObject>(string.IsNullOrEmpty(name) ? DefaultWeapon : name)?.CopyDetached();
        weapon?.SetParent(place);
        return weapon;
    }
}
