using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Both sides see sunlit coasts before them: who starts on the right has the sun on the right. Stands before the map's world, which it tells.</summary>
public sealed class SunBehindOwnSide : Behaviour
{
    private const int TwoTeams = 3;

    /// <summary>The own side starts on the right of the played map.</summary>
    public static bool IsTurned => PlayedMap.PlayerTeam == 2 && PlayedMap.ArenaInfo is { teams.Count: TwoTeams };

    protected override void OnCreate() => Require<MapWorld>().IsSunTurned = IsTurned;
}
