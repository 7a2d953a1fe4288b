namespace Zorth.Engine;

/// <summary>The level of detail of a model.</summary>
public enum ModelLevel
{
    /// <summary>For pictures of items and for the ship in the harbour.</summary>
    Picture,

    /// <summary>For models with more than 200 pixels on the screen.</summary>
    Near,

    /// <summary>For models with more than 80 pixels on the screen.</summary>
    Middle,

    /// <summary>For smaller ones.</summary>
    Far,
}
