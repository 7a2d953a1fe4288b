using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Sells chests, some of them free every few hours. The battle box is offered in the harbour, the others in the shop.</summary>
[HubOrder(HubStep.GachaShop)]
public sealed class GachaShop : Feature
{
    /// <summary>The box that is offered in the harbour.</summary>
    private static readonly string s_hubBox = "BOX_BATTLE";

    /// <summary>The ids of the chests that the client knows to be unavailable for now.</summary>
    private readonly HashSet<uint> m_sentAsWaiting = [];

    private Dictionary<uint, DateTimeOffset> NextAvailable => Account.Get<GachaShopState>().NextAvailable;

    /// <summary>The chests for captains of the player's level, also those that are unavailable for now.</summary>
    private IEnumerable<GachaDetail> Available
    {
        get
        {
            var level = Get<PlayerInventory>().Progress.Level;
            return World.Tables.Gachas.Where(gacha => gacha.MinLevel <= level && level <= gacha.MaxLevel);
        }
    }

    protected internal override void Start() => On<GachaPull>(message => Pull(message.gacha_id));

    protected internal override void EnterHub() => SendState();

    /// <summary>Sends the chests again, since a new level may have unlocked others.</summary>
    protected internal override void Refresh() => SendState();

    private void SendState()
    {
        m_sentAsWaiting.Clear();
        var message = new GachaState();
        foreach (var gacha in Available)
        {
            var chest = new Proto.Gacha
            {
                id = gacha.ID,
                available = true,
                price = new Resource { type = gacha.Currency ?? ResourceType.Type.SC_CREW, amount = (uint)(gacha.Cost ?? 0) },
                placement = gacha.BoxID == s_hubBox ? Proto.Gacha.Placement.HUB : Proto.Gacha.Placement.SHOP_CHESTS,
            };
            if (NextAvailable.TryGetValue(gacha.ID, out var next) && next > UtcNow)
            {
                (chest.available, chest.available_at) = (false, Session.FrameAt(next));
                m_sentAsWaiting.Add(gacha.ID);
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

    /// <summary>Sells a chest, and makes it unavailable for its waiting time.</summary>
    private void Pull(uint id)
    {
        if (Available.FirstOrDefault(gacha => gacha.ID == id) is not { } gacha || NextAvailable.TryGetValue(id, out var next) && next > UtcNow)
            Get<Wallet>().SendBalances();
        else if (Get<Wallet>().Pay(gacha.Currency ?? ResourceType.Type.SC_CREW, gacha.Cost ?? 0))
        {
            if (gacha.Wait > 0)
                NextAvailable[id] = UtcNow.AddSeconds(gacha.Wait);
            Report(QuestTrigger.Trigger.PULL_GACHA, 1, gacha.BoxID);
            Get<PlayerInventory>().Give(BaseItemRow.GetRow<ItemBoxRow>(gacha.BoxID)!.ID);
        }
        SendState();
    }
}
