namespace Zorth.Engine;

/// <summary>The cuts of the game's font, and the font of symbols.</summary>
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
