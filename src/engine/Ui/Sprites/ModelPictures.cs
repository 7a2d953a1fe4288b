namespace Zorth.Engine;

/// <summary>Pictures of models for sprites.</summary>
internal static class ModelPictures
{
    /// <summary>Whether there is a model of this name. The painter of models sets it.</summary>
    public static Func<string, bool> Exists { get; set; } = _ => false;

    /// <summary>Paints a model, seen for an item's picture, into premultiplied pixels, the top row first.</summary>
    public static Func<string, int, byte[]?> Paint { get; set; } = (_, _) => null;

    public static bool Has(string name) => Exists(name);
}
