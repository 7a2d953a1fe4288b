using Zorth.Proto;
using Zorth.Tables;

namespace Zorth.Practice;

/// <summary>The harbour: the player alone among its ships.</summary>
public sealed class HubMap(PracticeServer server) : MapInstance(server, StaticData.Maps.Data.First(map => map.Type == Data.MapType.Type.HUB).ID)
{
    public override LoadMap MakeLoadMap(Session session)
    {
        var map = new LoadMap { map_id = MapId, self_client_id = session.Account.Get<Profile>().UserId };
        SeaMap.SetWaves(map, Battle.MapFiles.Load("harbour"));
        return map;
    }

    public override void Enter(Session session) { }

    /// <summary>Much in the harbour decides at this moment what it shows.</summary>
    public override void Show(Session session) => session.Send(new ShowMap());
}
