namespace Zorth.Engine;

/// <summary>The weights of the game's font, and the font with the symbols.</summary>
public enum FontWeight
{
    Thin,
    Light,
    Regular,
    Medium,
    SemiBold,
    Bold,
    Icons,
}
