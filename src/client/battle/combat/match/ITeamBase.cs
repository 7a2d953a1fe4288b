namespace Zorth.Client.Battle.Combat;

/// <summary>A side's base on the water; "TeamBase" carries one.</summary>
public interface ITeamBase
{
    float Radius { get; set; }

    uint Team { get; set; }
}
