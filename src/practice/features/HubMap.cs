using Zorth.Proto;
using Zorth.Tables;

namespace Zorth.Practice;

/// <summary>The harbour: the player alone among its ships.</summary>
public sealed class HubMap(PracticeServer server) : MapInstance(server, StaticData.Maps.Data.First(map => map.Type == Data.MapType.Type.HUB).ID)
{
    public override LoadMap MakeLoadMap(Session session) => new()
    {
        map_id = MapId,
        self_client_id = session.Account.Get<Profile>().UserId,
        wave_amplitude_mul = 1,
        wave_scale = new Vector2 { x = 1, y = 1 },
        wave_velocity = new Vector2 { x = 1, y = 1 },
    };

    public override void Enter(Session session) => session.Send(new ShowMap());
}
