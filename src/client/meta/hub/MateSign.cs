using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Fleets;
using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Hub;

/// <summary>The name over the mate's ship, which lies beside the player's own.</summary>
public sealed class MateSign : Behaviour
{
    /// <summary>So far over the water, in units of the world.</summary>
    private const float Height = 0.9f;

    /// <summary>The quests hang on the right edge.</summary>
    private const float Taken = 550;

    [Bound] private SceneObject m_sign = null!;
    [Bound] private Label m_name = null!;
    [Bound] private TextLocalizer m_ship = null!;

    public static Boat? Ship { get; set; }

    protected override void OnEnable()
    {
        this.Listen(FleetController.OnLoadoutStateChanged, (_, _, _, _) => ShowShip());
        ShowShip();
    }

    private void ShowShip()
    {
        if (FleetController.Instance is not { FleetPeer: { } mate, LoadoutState: { } told } || told.user_id != mate.id || BaseItemRow.GetRow<ShipRow>(told.ship_item) is not { } row)
            return;
        m_name.Text = mate.name;
        m_ship.SetArguments(new LocalizedText(row.Name), told.ship_level);
    }

    protected override void OnLateUpdate()
    {
        var mate = FleetController.Instance?.FleetPeer;
        var isShown = mate != null && Ship.IsAlive() && Ship.Player.ID == mate.id && Camera.Main != null;
        m_sign.Active = isShown;
        if (!isShown || m_sign.Parent?.Rect is not { } ground)
            return;
        var over = Camera.Main!.WorldToScreen(Ship!.Transform.Position + new Vector3(0, Height, 0));
        if (CanvasCameras.ToLocal(ground, new Vector2(over.X, over.Y), null, out var place))
            m_sign.Rect.AnchoredPosition = place with { X = Math.Min(place.X, (ground.Width - m_sign.Rect.Width) / 2 - Taken) };
    }

    public void Clicked()
    {
        if (FleetController.Instance?.FleetPeer is { } mate)
            People.Show(mate.id);
    }
}
