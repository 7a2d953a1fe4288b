using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Puts the sun behind the player's team, so that both teams see sunlit coasts. It must come before the map's <see cref="MapWorld"/>, which it configures.</summary>
public sealed class SunBehindOwnSide : Behaviour
{
    private const int TwoTeams = 3;

    /// <summary>Whether the player's team starts on the right side of the map.</summary>
    public static bool IsTurned => PlayedMap.PlayerTeam == 2 && PlayedMap.ArenaInfo is { teams.Count: TwoTeams };

    protected override void OnCreate() => Require<MapWorld>().IsSunTurned = IsTurned;
}
