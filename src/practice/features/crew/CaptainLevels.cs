using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Gives the reward of each new captain level once, in the harbour, where the client celebrates it.</summary>
[HubOrder(HubStep.CaptainLevels)]
public sealed class CaptainLevels : Feature
{
    /// <summary>True if the reward of a new level waits until the player is in the harbour and not in the queue.</summary>
    private bool m_hasNewLevel;

    private ProfileState Profile => Account.Get<ProfileState>();

    private bool CanCelebrate => Session.IsInHarbour && !Session.IsQueued;

    protected internal override void EnterHub() => PayNewLevels();

    protected internal override void Step()
    {
        if (m_hasNewLevel && CanCelebrate)
            PayNewLevels();
    }

    /// <summary>Adds experience that doesn't come from a battle's result. The reward of a new level waits if the player is in a battle or queued for one.</summary>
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
        var (state, level) = (Account.Get<CaptainLevelState>(), CaptainCurve.CaptainLevel(Profile.Xp));
        if (level <= state.PaidLevel)
            return;
        while (state.PaidLevel < level)
            GiveReward(++state.PaidLevel);
        Get<Wallet>().SendBalances();
        Send(new CaptainLevelUp { level = level, xp = Profile.Xp });
    }

    private void GiveReward(uint level)
    {
        if (StaticData.Captain.FirstOrDefault(row => row.LevelID == level)?.RewardBundleID is { } id && StaticData.Bundles.FirstOrDefault(row => row.BundleID == id) is { } bundle)
            Get<PlayerInventory>().Give(bundle, isClaimed: false);
    }
}
