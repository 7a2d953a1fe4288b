namespace Zorth.Battle;

/// <summary>A side's base on the water; "prefabs/TeamBase" carries one.</summary>
public interface ITeamBase
{
    float Radius { get; set; }

    uint Team { get; set; }
}
