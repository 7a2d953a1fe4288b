using Zorth.Client.Net;

namespace Zorth.Client.Battle.Sim;

/// <summary>The simulation frame that is shown now; also where a made-up clock takes the connection's place.</summary>
public static class BattleClock
{
    public static Frame Frame => RealtimeConnection.Instance?.Frame ?? (SyncedTime.Connection == null ? default : SyncedTime.FrameFixedNow.Frame);

    public static Frame MakeFrame(uint frame) => SyncedTime.Connection?.MakeFrame(frame) ?? default;
}
