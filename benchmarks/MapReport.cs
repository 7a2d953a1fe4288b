using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Benchmarks;

/// <summary>How long each map takes to load, one after the other from the harbour, in a window and in real time. Needs a screen, if only a virtual one.</summary>
internal static class MapReport
{
    private const double Patience = 60;

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("gullwake-maps").FullName;
        using var window = new GameWindow("Benchmark", (1600, 900));
        Preferences.Open(null);
        using var game = new Game.Game(Game.Game.MakeServer(new(), isForDevelopers: true, accountFile: Path.Combine(folder, "practice.json")), isForDevelopers: true);
        var playable = "";
        Log.Written += (_, line) => playable = line.Contains(" can be played ", StringComparison.Ordinal) ? line : playable;
        void Await()
        {
            playable = "";
            var end = GameTime.RealTime + Patience;
            window.Run(() => playable == "" && GameTime.RealTime < end);
            Console.WriteLine(playable == "" ? "It didn't load." : playable[..playable.IndexOf(" and can", StringComparison.Ordinal)]);
        }
        Await();
        foreach (var map in StaticData.Maps.Where(map => map.Type == MapType.Type.ARENA).ToList())
        {
            RealtimeConnection.Send(new MapTravel { map_id = map.ID });
            Await();
        }
        GameLoop.Reset();
        Directory.Delete(folder, true);
    }
}
