using Zorth.Engine;
using Zorth.Rules.Motion;
using Zorth.Rules.Net;

namespace Zorth.Client.Battle.Sim;

/// <summary>Moves its object smoothly between the states that the server sends.</summary>
public sealed class Predictor : Behaviour
{
    public delegate void UpdateHandler(PredictorUtility predictor, ref PhysicsState received, ref PhysicsState predicted);

    private readonly PredictorUtility m_predictor = new();
    private PhysicsState m_recv;
    private PhysicsState m_predicted;

    /// <summary>Raised in each frame after the prediction. A handler can change the states.</summary>
    public event UpdateHandler? Updated;

    /// <summary>The frame of the newest state that was received.</summary>
    public Frame RecvFrame { get; set; }

    public PhysicsState RecvState => m_recv;

    public PhysicsState Predicted => m_predicted;

    protected override void OnCreate()
    {
        var heading = Transform.Forward;
        m_recv.Position = Transform.Position;
        m_recv.Orientation = m_recv.TurretOrientation = MathF.Atan2(heading.X, heading.Z);
        m_predicted = m_recv;
        m_predictor.AddState(m_recv, RecvFrame, false, SyncedTime.FrameFixedNow);
        if (PlayedMap.IsHub)
            Destroy();
    }

    public void UpdatePrediction()
    {
        m_predictor.Update(ref m_predicted, SyncedTime.FrameFixedNow);
        Updated?.Invoke(m_predictor, ref m_recv, ref m_predicted);
        Transform.Position = m_predicted.Position;
        Transform.Rotation = m_predicted.Rotation;
    }

    public void OnPhysUpdate(Proto.PhysUpdate update, Frame frame)
    {
        var state = update.ToPhysicsState(frame);
        state.TurretOrientation = update.turret_orientation;
        state.TurretPitch = update.turret_pitch;
        AddState(state, frame, false);
    }

    /// <param name="forceReset">Whether to move the ship there at once and to ignore all earlier states.</param>
    public void OnPhysUpdate(ShipPhysUpdate message, Frame frame, bool forceReset)
    {
        var state = PhysUtil.ToRemotePhysicsState(message);
        state.Time = frame.Time;
        if (AddState(state, frame, forceReset) && forceReset)
            UpdatePrediction();
    }

    /// <summary>Puts the object at its final position. Older states that arrive later are ignored.</summary>
    public void ComeToRest(in PhysicsState place)
    {
        AddState(place, BattleClock.Frame, true);
        UpdatePrediction();
    }

    private bool AddState(in PhysicsState state, Frame frame, bool forceReset)
    {
        if (!forceReset && frame <= RecvFrame)
            return false;
        RecvFrame = frame;
        m_recv = state;
        m_predictor.AddState(state, frame, forceReset, SyncedTime.FrameFixedNow);
        return true;
    }
}
