using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Applies a skin to a ship's model. Without one the model has its own default colour.</summary>
public sealed class ShipSkinHelperComponent : Behaviour
{
    private const string Folder = "skins/";

    private ShipRow? m_ship;

    /// <summary>Applies the skin that the player has chosen for this type of ship. Only the first call has an effect.</summary>
    public void Initialize(ShipRow row)
    {
        if (m_ship != null)
            return;
        m_ship = row;
        if (ShipSkinsUtils.GetAppliedSkinFromInventory(row.IDText) is { } skin)
            ApplySkin(skin.Texture);
    }

    /// <summary>The colour that a skin's texture stands for, as "#RRGGBB": the texture's name in the skins' folder is the colour. Null for any other path.</summary>
    public static string? ColourOf(string? texture) =>
        texture?.StartsWith(Folder, StringComparison.Ordinal) == true && texture[Folder.Length..] is { Length: 6 } colour && colour.All(char.IsAsciiHexDigit) ? "#" + colour : null;

    public void ApplySkin(string? texture)
    {
        if (string.IsNullOrEmpty(texture))
            return;
        if (ColourOf(texture) is { } colour)
            Paint("skin=" + colour);
        else
            Log.Error($"FAILED TO LOAD SKIN : Ship Name - '{m_ship?.IDText}' | Skin Name - '{texture}'");
    }

    public void ResetToDefaultSkin() => Paint("");

    private void Paint(string colours)
    {
        if (Get<ModelRenderer>() is { } model)
            model.Colours = colours;
    }
}
