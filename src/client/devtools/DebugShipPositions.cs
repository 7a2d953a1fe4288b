/*
 * Collects, for each player and frame, the position that a server message reports and the one that
 * the client predicted, so that the two can be compared in a table. OnShipPosition fills the
 * server half as messages arrive, OnLateUpdate the client half once per new frame; both go through
 * GetSample, which creates a missing sample, so either half may come first. The samples stay in
 * memory until Clear, and Print writes those that have both halves.
 */
using System.Globalization;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Net;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.DevTools;

/// <summary>Records the ships' positions on the server beside those that the client predicts, in one table per player.</summary>
public sealed class DebugShipPositions : Behaviour
{
    public sealed class Sample
    {
        public const string Header = "Server X\tServer Z\tServer Rot\tClient X\tClient Z\tClient Rot\tDelta X\tDelta Z\tDelta Rot\tDelta Magnitude";

        public (Vector3 Position, float Orientation)? Server, Client;

        /// <summary>A line of the table, with decimal commas, which the spreadsheets that read it expect.</summary>
        public override string ToString()
        {
            var ((server, serverTurn), (client, clientTurn)) = (Server.GetValueOrDefault(), Client.GetValueOrDefault());
            // The sine and cosine of the difference let Atan2 bring it into the range from -π to
            // π. A server turn of 3.1 and a client turn of -3.1 give about 0.083 instead of -6.2.
            var (sin, cos) = MathF.SinCos(clientTurn - serverTurn);
            // The distance includes the height, which has no column, so it can exceed what Delta X
            // and Delta Z suggest.
            float[] numbers = [server.X, server.Z, serverTurn, client.X, client.Z, clientTurn, client.X - server.X, client.Z - server.Z, MathF.Atan2(sin, cos), Vector3.Distance(server, client)];
            return string.Join('\t', numbers.Select(number => number.ToString(CultureInfo.InvariantCulture))).Replace('.', ',');
        }
    }

    /// <summary>
    /// Keyed by player, then by frame; the sorted inner map makes the rows come out in frame order.
    /// </summary>
    private readonly Dictionary<uint, SortedDictionary<uint, Sample>> m_samples = [];
    private readonly WriteErrorReporter m_errorReporter = new("A table of ship positions");
    private uint m_previousFrame;
    private bool m_isShown;

    protected override void OnStart()
    {
        Enabled = DeveloperMode.IsOn;
        if (!Enabled)
            return;
        this.Listen<DebugShipPosition>(OnShipPosition);
        DebugMenu.AddToggle(this, "Ship positions: show", false, on => m_isShown = on);
        DebugMenu.AddAction(this, "Ship positions: write", Print);
        DebugMenu.AddAction(this, "Ship positions: forget", Clear);
    }

    private void OnShipPosition(DebugShipPosition message)
    {
        var at = message.position!.ToEngine();
        GetSample(message.user_id, message.frame).Server = (at, message.orientation);
        if (!m_isShown)
            return;
        var (sin, cos) = MathF.SinCos(message.orientation);
        DebugDraw.DrawCircle(at, 0.8f, 16, new Colour(1, 1, 0), 0.2f);
        DebugDraw.DrawArrow(at, at + 1.5f * new Vector3(sin, 0, cos), new Colour(1, 1, 0), 0.2f);
    }

    public Sample GetSample(uint userID, uint frameID)
    {
        if (!m_samples.TryGetValue(userID, out var samples))
            m_samples[userID] = samples = [];
        if (!samples.TryGetValue(frameID, out var sample))
            samples[frameID] = sample = new Sample();
        return sample;
    }

    public void Clear() => m_samples.Clear();

    protected override void OnLateUpdate()
    {
        if (RealtimeConnection.Instance is not { } line)
            return;
        var frame = line.Frame.Id;
        if (frame > m_previousFrame)
        {
            foreach (var player in InstanceController.Instance?.Players.Values ?? Enumerable.Empty<InstanceController.Player>())
            {
                if (player.ActiveBoat is { Predicted: var at })
                    GetSample(player.ID, frame).Client = (at.Position, at.Orientation);
            }
        }
        // Set even when the number falls, so that recording goes on if the count restarts: after
        // 900, frame 0 is skipped and frame 1 is recorded.
        m_previousFrame = frame;
    }

    /// <summary>Writes the tables into the game's data folder.</summary>
    public void Print()
    {
        foreach (var (user, samples) in m_samples)
        {
            // A player without a complete sample still gets a table, with just the header.
            var lines = samples.Values.Where(sample => sample is { Server: not null, Client: not null }).Select(sample => sample.ToString()!).Prepend(Sample.Header);
            // The first failed write ends the method, so the remaining tables and the log line
            // below are skipped.
            if (!m_errorReporter.Try(() => File.WriteAllLines(Path.Combine(UserFolder.Path, string.Create(CultureInfo.InvariantCulture, $"uid_{user}.txt")), lines)))
                return;
        }
        Log.Info($"Ship positions of {m_samples.Count} players are in {UserFolder.Path}");
    }
}
