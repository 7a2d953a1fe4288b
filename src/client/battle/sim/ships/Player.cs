namespace Zorth.Client.Battle.Sim;

public sealed partial class InstanceController
{
    /// <summary>A player on the current map.</summary>
    public sealed class Player
    {
        private readonly Dictionary<Type, object> m_states = [];

        public uint ID;
        public string Name = "";
        public uint Team;

        /// <summary>The number of the group with which the player joined the battle; 0 for none.</summary>
        public uint Fleet;

        public Boat? ActiveBoat;

        // The stats of the player's ship as the server has computed them, with items and crew. Angles are in radians.
        public float Agility;
        public float Speed;
        public uint HP;
        public float TurretAngularVelocity;
        public float MaxTurretAngulerVelocity;

        public string? GuildTag;

        /// <summary>The server's frame at which the player gets the next ship.</summary>
        public uint? RespawnFrame;
        public uint? TotalRespawnFrames;

        /// <summary>Returns data that another class keeps about this player. It is created at the first call.</summary>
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
