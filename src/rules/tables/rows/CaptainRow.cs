using Zorth.Data;

namespace Zorth.Rules.Tables;

/// <summary>One captain level: what it takes, gives and unlocks.</summary>
public sealed partial class CaptainRow : BaseRow
{
    /// <summary>Features that only the client knows of.</summary>
    public enum ClientUnlock
    {
        UNSPECIFIED = 0,
        CUSTOM_BATTLE = 1,
        EVENTS = 2,
        GLOBAL_CHAT = 3,
    }

    public int LevelID;
    public uint XPReq;
    public string? RewardBundleID;
    public int SCItemLimit;
    public int SCCrewLimit;
    public int VictoryTokenLimit;
    public string? HeroIcon;
    public List<Unlock.Bit> Unlocks = [];
    public List<ClientUnlock> ClientUnlocks = [];
}
