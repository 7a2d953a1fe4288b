namespace Zorth.Client.Battle.Sim;

/// <summary>What the screen shows of a ship: name, health, effects.</summary>
public interface IShipSign
{
    /// <summary>Makes the sign, hidden as yet. The ship must know its player and have its hull.</summary>
    void Initialize();

    void ShowHealthChange(int amount, bool crit, bool own, bool reflect, bool chargeBackReflect);
}
