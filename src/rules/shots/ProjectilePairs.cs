namespace Zorth.Rules.Shots;

/// <summary>
/// Finds out which of the client's shots is which of the server's. Either may be known first; of one activation the first
/// of both kinds belong together, then the second, and so on.
/// </summary>
public sealed class ProjectilePairs<T> where T : class
{
    private readonly Dictionary<uint, T> m_projectiles = [];

    /// <summary>Own shots by the client's number of their activation, until the server has numbered it.</summary>
    private readonly Dictionary<uint, Queue<T>> m_skillActivations = [];

    /// <summary>By the server's number of the activation: at most one of the two queues holds something.</summary>
    private readonly Dictionary<uint, (Queue<T> Shots, Queue<(uint Id, uint Timestamp)> Ids)> m_sequences = [];

    /// <summary>Raised with a shot, and the server's frame in which it began, as soon as it has its id.</summary>
    public event Action<T, uint>? Paired;

    /// <summary>Raised with a shot when the server has numbered its activation.</summary>
    public event Action<T, uint>? Numbered;

    public T? Find(uint id) => m_projectiles.GetValueOrDefault(id);

    /// <summary>An own shot, under the client's number of its activation.</summary>
    public void AddOwn(uint activation, T shot)
    {
        if (!m_skillActivations.TryGetValue(activation, out var waiting))
            m_skillActivations[activation] = waiting = new Queue<T>();
        waiting.Enqueue(shot);
    }

    /// <summary>A shot of an activation that the server has numbered.</summary>
    public void Add(uint sequence, T shot)
    {
        var (shots, ids) = At(sequence);
        if (ids.TryDequeue(out var id))
            Join(sequence, shot, id.Id, id.Timestamp);
        else
            shots.Enqueue(shot);
    }

    /// <summary>The server has numbered an own activation: its shots move under that number and meet the ids that wait there.</summary>
    public void Number(uint activation, uint sequence)
    {
        if (!m_skillActivations.Remove(activation, out var shots))
            return;
        foreach (var shot in shots)
        {
            Numbered?.Invoke(shot, sequence);
            Add(sequence, shot);
        }
    }

    /// <summary>The server has made a projectile. It waits for its shot only if one is expected.</summary>
    public void AddServer(uint sequence, uint id, uint timestamp, bool isExpected)
    {
        if (m_sequences.TryGetValue(sequence, out var known) && known.Shots.TryDequeue(out var shot))
            Join(sequence, shot, id, timestamp);
        else if (isExpected)
            At(sequence).Ids.Enqueue((id, timestamp));
    }

    /// <summary>A projectile that only the server knew of.</summary>
    public void Set(uint id, T shot) => m_projectiles[id] = shot;

    public T? Remove(uint id) => m_projectiles.Remove(id, out var shot) ? shot : null;

    private (Queue<T> Shots, Queue<(uint Id, uint Timestamp)> Ids) At(uint sequence) =>
        m_sequences.TryGetValue(sequence, out var known) ? known : m_sequences[sequence] = (new(), new());

    private void Join(uint sequence, T shot, uint id, uint timestamp)
    {
        m_projectiles[id] = shot;
        if (m_sequences.TryGetValue(sequence, out var known) && known.Shots.Count + known.Ids.Count == 0)
            m_sequences.Remove(sequence);
        Paired?.Invoke(shot, timestamp);
    }
}
