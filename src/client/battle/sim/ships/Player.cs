namespace Zorth.Client.Battle.Sim;

public sealed partial class InstanceController
{
    /// <summary>A player of the map; one object for everybody who asks.</summary>
    public sealed class Player
    {
        private readonly Dictionary<Type, object> m_states = [];

        public uint ID;
        public string Name = "";
        public uint Team;

        /// <summary>Players with the same number queued together; 0 for none.</summary>
        public uint Fleet;

        public Boat? ActiveBoat;

        // Figures of the ship as the server has them, items and crew included; angles in radians.
        public float Agility;
        public float Speed;
        public uint HP;
        public float TurretAngularVelocity;
        public float MaxTurretAngulerVelocity;

        public string? GuildTag;

        /// <summary>Server frame of the next ship.</summary>
        public uint? RespawnFrame;
        public uint? TotalRespawnFrames;

        /// <summary>What others keep about this player, made at the first asking.</summary>
        public T Get<T>() where T : class, new()
        {
            if (!m_states.TryGetValue(typeof(T), out var state))
                m_states[typeof(T)] = state = new T();
            return (T)state;
        }

        public override string ToString() => $"{Name} ({ID}, team {Team})";
    }

    public enum DeathReason
    {
        /// <summary>The ship was sunk already when it appeared.</summary>
        INITIAL,
        KILLED,
    }

    /// <param name="amount">Negative for damage.</param>
    public readonly record struct HealthChangeParams(Boat boat, int amount, bool crit, bool hasSource, bool sourceIsSelf, bool targetIsSelf, bool isReflect,
        bool isChargeBackReflect);
}
