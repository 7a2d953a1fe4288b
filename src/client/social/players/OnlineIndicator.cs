using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Players;

/// <summary>A dot on a portrait that shows whether the player is online, in a battle or offline.</summary>
public sealed class OnlineIndicator : Behaviour
{
    [Bound] private Sprite m_online = null!;
    [Bound] private Sprite m_offline = null!;
    [Bound] private Sprite m_inBattle = null!;

    public void SetOnline(OnlineEntry? entry) => SetOnline(entry != null, entry is { map_idSpecified: true } ? entry.map_id : null);

    public void SetOnline(bool online, uint? mapID)
    {
        Require<Image>().Sprite = !online ? m_offline : PlayedMap.IsBattle(mapID) ? m_inBattle : m_online;
    }
}
