namespace Zorth.Rules.Shots;

/// <summary>
/// Matches the shots that the client has made ahead with the projectiles that the server reports. Either may come first. Within one activation
/// of a weapon they are matched in order: the first shot with the first projectile, and so on.
/// </summary>
public sealed class ProjectilePairs<T> where T : class
{
    private readonly Dictionary<uint, T> m_projectiles = [];

    /// <summary>The player's own shots by the client's number of their activation, until the server has told its own number.</summary>
    private readonly Dictionary<uint, Queue<T>> m_skillActivations = [];

    /// <summary>Unmatched shots and projectiles by the server's number of the activation; at most one of the two queues has elements.</summary>
    private readonly Dictionary<uint, (Queue<T> Shots, Queue<(uint Id, uint Timestamp)> Ids)> m_sequences = [];

    /// <summary>Raised when a shot has been matched, with the server's frame in which the projectile began.</summary>
    public event Action<T, uint>? Paired;

    /// <summary>Raised for each of the player's own shots when the server has told the number of its activation, with that number.</summary>
    public event Action<T, uint>? Numbered;

    /// <summary>The shot for the server's projectile id; null if none has been matched.</summary>
    public T? Find(uint id) => m_projectiles.GetValueOrDefault(id);

    /// <summary>Adds one of the player's own shots under the client's number of its activation.</summary>
    public void AddOwn(uint activation, T shot)
    {
        if (!m_skillActivations.TryGetValue(activation, out var waiting))
            m_skillActivations[activation] = waiting = new Queue<T>();
        waiting.Enqueue(shot);
    }

    /// <summary>Adds a shot under the server's number of its activation, and matches it if its projectile is known.</summary>
    public void Add(uint sequence, T shot)
    {
        var (shots, ids) = At(sequence);
        if (ids.TryDequeue(out var id))
            Join(sequence, shot, id.Id, id.Timestamp);
        else
            shots.Enqueue(shot);
    }

    /// <summary>Takes the server's number for an activation of the player, and matches its shots with the projectiles known under that number.</summary>
    public void SetSequence(uint activation, uint sequence)
    {
        if (!m_skillActivations.Remove(activation, out var shots))
            return;
        foreach (var shot in shots)
        {
            Numbered?.Invoke(shot, sequence);
            Add(sequence, shot);
        }
    }

    /// <summary>Adds a projectile that the server has reported and matches it with its shot. If there is none yet, it is kept only if one is expected.</summary>
    public void AddServer(uint sequence, uint id, uint timestamp, bool isExpected)
    {
        if (m_sequences.TryGetValue(sequence, out var known) && known.Shots.TryDequeue(out var shot))
            Join(sequence, shot, id, timestamp);
        else if (isExpected)
            At(sequence).Ids.Enqueue((id, timestamp));
    }

    /// <summary>Registers the shot for a projectile that the client hasn't made ahead.</summary>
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
