/*
 * Sorts incoming motion states by object id: a state for `CurrentPlayerBoat` overrides that ship's
 * simulation, while others go to the predictor registered under the id. `ShipPhysUpdate` messages
 * and the encoded ones inside `SyncPhys` share `Route`; `PhysUpdate` has its own path, which also
 * reaches things in `m_objects`.
 */
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;
using ShipPhysUpdate = Zorth.Rules.Motion.ShipPhysUpdate;

namespace Zorth.Client.Battle.Sim;

// Passes the ships' states from the server on: corrections to the player's ship, and those of other ships to their predictors.
public sealed partial class InstanceController
{
    private SimulationMode.SimMode m_simulationMode;

    private void OnPhysUpdate(PhysUpdate update, Frame? frame)
    {
        if (CurrentPlayerBoat is { } own && own.ObjectId == update.object_id)
        {
            own.OverridePhysicsState(update);
            return;
        }
        // An update without a frame is dropped here, because a predictor needs to know which
        // moment the state belongs to. The branch for the player's ship doesn't use the frame.
        var predictor = m_boats.GetValueOrDefault(update.object_id)?.Predictor ?? m_objects.GetValueOrDefault(update.object_id)?.Get<Predictor>();
        if (predictor != null && frame is { } at)
            predictor.OnPhysUpdate(update, at);
    }

    private void OnShipPhysUpdate(ShipPhysUpdate update, Frame? frame)
    {
        if (RealtimeConnection.Instance is { } connection)
            Route(update, connection.MakeFrame(update.frame));
    }

    private void Route(ShipPhysUpdate update, Frame frame)
    {
        if (CurrentPlayerBoat is { } own && own.ObjectId == update.ship)
            own.OverridePhysicsState(update, frame);
        else
            m_boats.GetValueOrDefault(update.ship)?.Predictor?.OnPhysUpdate(update, frame, false);
    }

    private void OnInputLatency(InputLatency message, Frame? frame)
    {
        if (m_boats.GetValueOrDefault(message.object_id) is not PlayerBoat own)
            return;
        own.SetInputLatency((int)message.latency, message.from_frame);
        Log.Info($"Set input latency = {message.latency}");
    }

    private void OnSimulationMode(SimulationMode message)
    {
        // Stored as well as applied, since no ship may exist yet; `OnNewBoat` reads the field when
        // it creates one.
        m_simulationMode = message.mode;
        if (CurrentPlayerBoat is { } own)
            own.InputDriven = message.mode == SimulationMode.SimMode.INPUT_DRIVEN;
    }

    private void OnSyncPhys(SyncPhys message)
    {
        var update = new ShipPhysUpdate();
        if (RealtimeConnection.Instance is { } connection && update.decode(message.ship_phys_update))
            Route(update, connection.MakeFrame(message.frame));
        RealtimeConnection.Send(new AckSyncPhys { frame = message.frame });
        // Comes after `Route`, so that any correction has reached the ship before its state is
        // sent back.
        CurrentPlayerBoat?.SendPhysicsUpdate(true);
    }
}
