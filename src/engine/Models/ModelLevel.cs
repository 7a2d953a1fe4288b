namespace Zorth.Engine;

/// <summary>How finely a model is built: for pictures and the shipyard, or by its size on the screen.</summary>
public enum ModelLevel
{
    /// <summary>Item pictures and the ship in the harbour.</summary>
    Picture,

    /// <summary>Over 200 pixels on the screen.</summary>
    Near,

    /// <summary>Over 80 pixels.</summary>
    Middle,

    /// <summary>Smaller than that.</summary>
    Far,
}
