/*
 * Loads a ship's large or small sprite by the row's Icon; callers must be ready for null.
 */
using Zorth.Engine;
using Zorth.Tables;

namespace Zorth.Meta;

/// <summary>Pictures of ships.</summary>
public static class ShipIcon
{
    public static Sprite? LargeIcon(ShipRow row) => SceneAssets.GetOrDefault<Sprite>("ship-icons-large/" + row.Icon);

    public static Sprite? SmallIcon(ShipRow row) => SceneAssets.GetOrDefault<Sprite>("ship-icons/" + row.Icon);
}
