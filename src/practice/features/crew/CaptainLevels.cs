using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>The captain levels that were celebrated and paid; part of the account.</summary>
public sealed class Ranks
{
    public uint Level = 1;
}

/// <summary>Pays each new captain level once, in the harbour, and tells of it.</summary>
[HubOrder(HubStep.Rest)]
public sealed class CaptainLevels : Feature
{
    private Profile Profile => Account.Get<Profile>();

    protected internal override void EnterHub() => Promote();

    /// <summary>Experience from outside a battle. Who rises to a new level by it while fighting is celebrated at home.</summary>
    public void Gain(uint xp)
    {
        Profile.Xp += xp;
        var level = CaptainCurve.CaptainLevel(Profile.Xp);
        if (level > Account.Get<Ranks>().Level && Session.IsInHarbour)
            Promote();
        else
            Send(new CaptainLevel { level = level, xp = Profile.Xp });
    }

    private void Promote()
    {
        var (ranks, level) = (Account.Get<Ranks>(), CaptainCurve.CaptainLevel(Profile.Xp));
        if (level <= ranks.Level)
            return;
        while (ranks.Level < level)
            Pay(++ranks.Level);
        Get<Wallet>().SendBalances();
        Send(new CaptainLevelUp { level = level, xp = Profile.Xp });
    }

    private void Pay(uint level)
    {
        if (StaticData.Captain.FirstOrDefault(row => row.LevelID == level)?.RewardBundleID is { } id && StaticData.Bundles.FirstOrDefault(row => row.BundleID == id) is { } bundle)
            Get<PlayerInventory>().Give(bundle, isClaimed: false);
    }
}
