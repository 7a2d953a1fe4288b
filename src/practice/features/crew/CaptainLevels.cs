using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Pays each new captain level once, in the harbour, and tells of it.</summary>
[HubOrder(HubStep.Rest)]
public sealed class CaptainLevels : Feature
{
    /// <summary>A new level is celebrated as soon as there is time for it.</summary>
    private bool m_isDue;

    private ProfileState Profile => Account.Get<ProfileState>();

    private bool HasTime => Session.IsInHarbour && !Session.IsQueued;

    protected internal override void EnterHub() => Promote();

    protected internal override void Step()
    {
        if (m_isDue && HasTime)
            Promote();
    }

    /// <summary>Experience from outside a battle. Who rises to a new level by it while fighting, or on the way there, is celebrated at home.</summary>
    public void Gain(uint xp)
    {
        Profile.Xp += xp;
        var level = CaptainCurve.CaptainLevel(Profile.Xp);
        m_isDue = level > Account.Get<CaptainLevelState>().Level;
        if (m_isDue && HasTime)
            Promote();
        else
            Send(new CaptainLevel { level = level, xp = Profile.Xp });
    }

    private void Promote()
    {
        m_isDue = false;
        var (ranks, level) = (Account.Get<CaptainLevelState>(), CaptainCurve.CaptainLevel(Profile.Xp));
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
