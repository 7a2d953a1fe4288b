using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Pays each new captain level once, in the harbour, and tells of it.</summary>
[HubOrder(HubStep.Rest)]
public sealed class CaptainLevels : Feature
{
    /// <summary>A new level is celebrated as soon as there is time for it.</summary>
    private bool m_hasNewLevel;

    private ProfileState Profile => Account.Get<ProfileState>();

    private bool CanCelebrate => Session.IsInHarbour && !Session.IsQueued;

    protected internal override void EnterHub() => PayNewLevels();

    protected internal override void Step()
    {
        if (m_hasNewLevel && CanCelebrate)
            PayNewLevels();
    }

    /// <summary>Experience from outside a battle. Who rises to a new level by it while fighting, or on the way there, is celebrated at home.</summary>
    public void AddXp(uint xp)
    {
        Profile.Xp += xp;
        var level = CaptainCurve.CaptainLevel(Profile.Xp);
        m_hasNewLevel = level > Account.Get<CaptainLevelState>().PaidLevel;
        if (m_hasNewLevel && CanCelebrate)
            PayNewLevels();
        else
            Send(new CaptainLevel { level = level, xp = Profile.Xp });
    }

    private void PayNewLevels()
    {
        m_hasNewLevel = false;
        var (ranks, level) = (Account.Get<CaptainLevelState>(), CaptainCurve.CaptainLevel(Profile.Xp));
        if (level <= ranks.PaidLevel)
            return;
        while (ranks.PaidLevel < level)
            GiveReward(++ranks.PaidLevel);
        Get<Wallet>().SendBalances();
        Send(new CaptainLevelUp { level = level, xp = Profile.Xp });
    }

    private void GiveReward(uint level)
    {
        if (StaticData.Captain.FirstOrDefault(row => row.LevelID == level)?.RewardBundleID is { } id && StaticData.Bundles.FirstOrDefault(row => row.BundleID == id) is { } bundle)
            Get<PlayerInventory>().Give(bundle, isClaimed: false);
    }
}
