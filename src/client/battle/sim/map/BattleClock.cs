using Zorth.Client.Net;

namespace Zorth.Client.Battle.Sim;

/// <summary>Gives the simulation frame that is shown now. It also works without a connection, if a test has set another clock.</summary>
public static class BattleClock
{
    public static Frame Frame => RealtimeConnection.Instance?.Frame ?? (SyncedTime.Connection == null ? default : SyncedTime.FrameFixedNow.Frame);

    /// <summary>Converts a frame number of the server.</summary>
    public static Frame MakeFrame(uint frame) => SyncedTime.Connection?.MakeFrame(frame) ?? default;
}
