using Zorth.Proto;
using Zorth.Tables;

namespace Zorth.Practice;

/// <summary>Tells the client how far the player has come with the achievements.</summary>
[HubOrder(HubStep.Rest)]
public sealed class Deeds : Feature
{
    /// <summary>Grows with the rating and never falls: what it has opened stays open.</summary>
    public uint BestInfamy
    {
        get
        {
            var records = Account.Get<Records>();
            return records.BestInfamy = Math.Max(records.BestInfamy, Account.Get<Profile>().Infamy ?? 0);
        }
    }

    protected internal override void EnterHub()
    {
        var message = new AchievementData();
        message.achievements.Add(new Achievement { id = AchievementRow.BestInfamy, progress = BestInfamy });
        Send(message);
    }
}
