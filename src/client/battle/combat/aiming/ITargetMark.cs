namespace Zorth.Client.Battle.Combat;

/// <summary>Stands on a ship and shows that it is, or may be, the target.</summary>
public interface ITargetMark
{
    void SetTargeted(bool target, bool isLocked);
}
