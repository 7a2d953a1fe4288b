namespace Zorth.Client.Battle.Sim;

/// <summary>Shows a ship's name, health and buffs on the screen.</summary>
public interface IShipSign
{
    /// <summary>Creates the display, which is hidden at first. The ship must have its player and its hull already.</summary>
    void Initialize();

    void ShowHealthChange(int amount, bool crit, bool own, bool reflect, bool chargeBackReflect);
}
