using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Sells chests, and gives one away every few hours. The battle box waits in the harbour, the others in the shop.</summary>
[HubOrder(HubStep.Services)]
public sealed class GachaShop : Feature
{
    private static readonly string s_hubBox = "BOX_BATTLE";

    private readonly HashSet<uint> m_sentAsWaiting = [];

    private Dictionary<uint, DateTimeOffset> NextAvailable => Account.Get<GachaShopState>().NextAvailable;

    /// <summary>Those that captains of this level can have.</summary>
    private IEnumerable<GachaDetail> Available
    {
        get
        {
            var level = Get<PlayerInventory>().Progress.Level;
            return World.Tables.Gachas.Where(plan => plan.MinLevel <= level && level <= plan.MaxLevel);
        }
    }

    protected internal override void Start() => On<GachaPull>(message => Pull(message.gacha_id));

    protected internal override void EnterHub() => SendState();

    /// <summary>A level may open other chests.</summary>
    protected internal override void Refresh() => SendState();

    private void SendState()
    {
        m_sentAsWaiting.Clear();
        var message = new GachaState();
        foreach (var plan in Available)
        {
            var chest = new Proto.Gacha
            {
                id = plan.ID,
                available = true,
                price = new Resource { type = plan.Currency ?? ResourceType.Type.SC_CREW, amount = (uint)(plan.Cost ?? 0) },
                placement = plan.BoxID == s_hubBox ? Proto.Gacha.Placement.HUB : Proto.Gacha.Placement.SHOP_CHESTS,
            };
            if (NextAvailable.TryGetValue(plan.ID, out var next) && next > UtcNow)
            {
                (chest.available, chest.available_at) = (false, Session.FrameAt(next));
                m_sentAsWaiting.Add(plan.ID);
            }
            message.gachas.Add(chest);
        }
        Send(message);
    }

    protected internal override void Step()
    {
        if (Session.IsInHarbour && m_sentAsWaiting.Any(id => NextAvailable[id] <= UtcNow))
            SendState();
    }

    private void Pull(uint id)
    {
        if (Available.FirstOrDefault(plan => plan.ID == id) is not { } plan || NextAvailable.TryGetValue(id, out var next) && next > UtcNow)
            Get<Wallet>().SendBalances();
        else if (Get<Wallet>().Pay(plan.Currency ?? ResourceType.Type.SC_CREW, plan.Cost ?? 0))
        {
            if (plan.Wait > 0)
                NextAvailable[id] = UtcNow.AddSeconds(plan.Wait);
            Report(QuestTrigger.Trigger.PULL_GACHA, 1, plan.BoxID);
            Get<PlayerInventory>().Give(BaseItemRow.GetRow<ItemBoxRow>(plan.BoxID)!.ID);
        }
        SendState();
    }
}
