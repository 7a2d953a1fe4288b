/*
 * Shows a ship by the states of a Predictor, or by its transform if there is none. UpdateImpl runs
 * the prediction, which raises Updated; KeepOffWalls, subscribed in OnCreate, can then alter the
 * predicted state before the Predictor writes it to the transform.
 */
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Rules.Motion;
using Zorth.Rules.Walls;

namespace Zorth.Client.Battle.Sim;

/// <summary>The ship of another player. Its predictor moves it between the server's messages, but not through a coast.</summary>
public sealed class RemoteBoat : Boat
{
    private const float Epsilon = 0.001f;
    private const float PenetrationThreshold = 0.1f;

    private Predictor? m_predictor;

    // Found at the first call, since it is needed before the ship is activated.
    public override Predictor? Predictor => m_predictor ??= Get<Predictor>();

    public override PhysicsState Canonical => Predictor?.RecvState ?? Standing;

    public override PhysicsState Predicted => Predictor?.Predicted ?? Standing;

    public Frame CanonicalFrame => Predictor?.RecvFrame ?? default;

    /// <summary>
    /// Velocity and time stay zero. The heading turns from +Z towards +X, so a forward of (1, 0, 0)
    /// gives π/2.
    /// </summary>
    private PhysicsState Standing => new() { Position = Transform.Position, Orientation = MathF.Atan2(Transform.Forward.X, Transform.Forward.Z) };

    protected override void OnCreate()
    {
        base.OnCreate();
        if (Predictor is { } predictor)
            predictor.Updated += KeepOffWalls;
    }

    protected override void UpdateImpl()
    {
        // In the harbour the predictor destroys itself on creation, so a null check alone wouldn't
        // do.
        if (Predictor.IsAlive())
            Predictor.UpdatePrediction();
    }

    protected override void ComeToRest(in PhysicsState place) => Predictor?.ComeToRest(place);

    private void KeepOffWalls(PredictorUtility predictor, ref PhysicsState received, ref PhysicsState predicted)
    {
        if (InstanceController.Instance?.ShipCollider is not { } collider)
            return;
        var seconds = predicted.Time - received.Time;
        // Also keeps the division by the time span below from reaching zero.
        if (seconds <= Epsilon)
            return;
        var blended = predicted.Position;
        var corrected = predicted;
        if (collider.CollideNavMesh(Radius, received, ref corrected, out var contact, false) != ShipCollider.CollisionResult.COLLISION)
            return;
        var begin = contact.Begin / seconds;
        if (received.Velocity.Length() * begin <= PenetrationThreshold)
            return;
        // With 0.2 seconds and a begin of 0.25, the ship goes a quarter of the way, then slides
        // for 0.2 * √0.75 * 0.3 ≈ 0.052 seconds.
        var reach = Math.Clamp(begin, 0, 1);
        var slide = seconds * MathF.Sqrt(MathF.Max(1 - begin, 0)) * 0.3f;
        corrected.Position = received.Position + (blended - received.Position) * reach + corrected.Velocity * slide;
        corrected.Velocity *= 0.5f;
        predicted = corrected;
        // Bypasses the Predictor's own AddState, so RecvFrame stays that of the server's last
        // state and newer messages are still accepted.
        predictor.AddState(predicted, RealtimeConnection.Instance?.Frame ?? default, false, predicted.Time);
        predictor.Update(ref predicted, predicted.Time);
    }
}
