namespace Orvex;

/// <summary>The advert service. A desktop has no adverts: placements can be added, but none is ever ready.</summary>
public sealed class Ads(Session session) : OrvexService
{
    public enum State
    {
        Hidden,
        Shown,
        Expanded,
        Ready,
        Failed,
    }

    public enum RewardResult
    {
        RewardCanceled,
        RewardCompleted,
        RewardConfirmed,
        RewardFailed,
    }

    public enum EventType
    {
        Impression,
        Click,
        Available,
        Unavailable,
    }

    public delegate void StateChangedHandler(string placement, State state);
    public delegate void RewardResultHandler(string placement, RewardResult result, string voucherId);
    public delegate bool RendererHandler(string placement, string contentType, byte[] content);

    private readonly Dictionary<string, (State State, RendererHandler? Renderer)> m_placements = [];
    private StateChangedHandler? m_stateChanged;
    private RewardResultHandler? m_rewarded;

    /// <summary>The service in use, for tests that simulate adverts.</summary>
    public static Ads? Current { get; private set; }

    /// <summary>Whether there has ever been an advert: never on a desktop.</summary>
    public bool HasNetwork { get; private set; }

    public void SetStateChangedHandler(StateChangedHandler handler) => m_stateChanged = handler;

    public void SetRewardResultHandler(RewardResultHandler handler) => m_rewarded = handler;

    public void StartSession()
    {
        ThrowIfDisposed();
        Current = session.IsDisposed ? null : this;
    }

    public void AddPlacement(string placement, RendererHandler? renderer = null)
    {
        ThrowIfDisposed();
        if (string.IsNullOrEmpty(placement))
            throw new ArgumentException("Placement identifier cannot be null or empty");
        m_placements.TryAdd(placement, (State.Hidden, renderer));
    }

    private (State State, RendererHandler? Renderer) Find(string placement)
    {
        ThrowIfDisposed();
        return m_placements.TryGetValue(placement, out var found) ? found : throw new ArgumentException(placement + " is not a valid placement identifier");
    }

    public bool HasPlacement(string placement) => m_placements.ContainsKey(placement);

    public State GetState(string placement) => Find(placement).State;

    public bool Show(string placement)
    {
        if (Find(placement).State != State.Ready)
            return false;
        Tell(placement, State.Shown);
        return true;
    }

    public void Hide(string placement)
    {
        if (Find(placement).State == State.Shown)
            Tell(placement, State.Hidden);
    }

    public void HandleClick(string placement) => Find(placement);

    public void TrackEvent(string placement, EventType type, string? data)
    {
        if (type is EventType.Impression or EventType.Click && Find(placement).Renderer == null)
            throw new InvalidOperationException($"You are not allowed to post {type} event for the given placement");
        if (type is EventType.Available or EventType.Unavailable)
            new Analytics(session).Log(type == EventType.Available ? "ads_placement_available" : "ads_placement_unavailable", new Dictionary<string, string> { ["placement"] = placement });
    }

    /// <summary>Changes a placement's state, as a network of adverts would.</summary>
    public void Tell(string placement, State state)
    {
        HasNetwork = true;
        m_placements[placement] = Find(placement) with { State = state };
        m_stateChanged?.Invoke(placement, state);
    }

    /// <summary>Reports the result of a video with a reward, as a network of adverts would.</summary>
    public void TellReward(string placement, RewardResult result, string voucherId) => m_rewarded?.Invoke(placement, result, voucherId);

    /// <summary>Brings the picture that a placement is to show, as a network of adverts would. Returns whether it is shown.</summary>
    public bool TellContent(string placement, string contentType, byte[] content)
    {
        HasNetwork = true;
        return Find(placement).Renderer?.Invoke(placement, contentType, content) == true;
    }

    public override void Dispose()
    {
        if (Current == this)
            Current = null;
        base.Dispose();
    }
}
