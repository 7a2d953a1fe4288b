using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>Both sides see sunlit coasts before them: who starts on the right has the sun on the right. Stands before the map's world, which it tells.</summary>
public sealed class SunBehindOwnSide : Behaviour
{
    private const int TwoTeams = 3;

    protected override void OnCreate() =>
        Require<MapWorld>().IsSunTurned = PlayedMap.PlayerTeam == 2 && PlayedMap.ArenaInfo is { teams.Count: TwoTeams };
}
