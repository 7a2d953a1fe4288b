namespace Zorth.Client.Battle.Combat;

/// <summary>A team's base on the water. The template "TeamBase" has one.</summary>
public interface ITeamBase
{
    float Radius { get; set; }

    uint Team { get; set; }
}
