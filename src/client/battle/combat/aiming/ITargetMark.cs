namespace Zorth.Client.Battle.Combat;

/// <summary>A component of a ship that shows whether the ship is targeted, and whether the player has locked it.</summary>
public interface ITargetMark
{
    void SetTargeted(bool target, bool isLocked);
}
