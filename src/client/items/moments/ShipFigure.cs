using Zorth.Battle;
using Zorth.Engine;
using Zorth.Tables;

namespace Zorth.Meta;

/// <summary>A ship to be looked at: her hull in her paint, with a gun, and without all that she does at sea.</summary>
public static class ShipFigure
{
    private const string DefaultShip = "ships/Shooter";

    public static SceneObject Make(ShipRow row, string? weapon)
    {
        var template = ResourcesCache.Load<SceneObject>(row.Prefab) ?? ResourcesCache.Load<SceneObject>(DefaultShip)!;
        var figure = new SceneObject("Figure");
        figure.AddComponent<ModelRenderer>(hull => hull.Model = template.GetInChildren<ModelRenderer>(true)!.Model);
        figure.AddComponent<ShipSkinHelperComponent>().Initialize(row);
        if (weapon != null)
            Boat.LoadWeapon(weapon, figure);
        return figure;
    }
}
