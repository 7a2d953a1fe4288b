using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Social.Fleets;
using Zorth.Client.Social.Players;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Hub;

/// <summary>Shows a name above the ship of the other player in the fleet.</summary>
public sealed class MateSign : Behaviour
{
    /// <summary>The sign's height above the water.</summary>
    private const float Height = 0.9f;

    /// <summary>The width at the right edge that the panel of quests takes.</summary>
    private const float RightMargin = 550;

    [Bound] private SceneObject m_sign = null!;
    [Bound] private Label m_name = null!;
    [Bound] private TextLocalizer m_ship = null!;

    /// <summary>The ship of the other player in the fleet; null if it isn't in the harbour.</summary>
    public static Boat? Ship { get; set; }

    protected override void OnEnable()
    {
        this.Listen(FleetController.OnLoadoutStateChanged, (_, _, _, _) => ShowShip());
        ShowShip();
    }

    private void ShowShip()
    {
        if (FleetController.Instance is not { FleetPeer: { } mate, LoadoutState: { } loadout } || loadout.user_id != mate.id || BaseItemRow.GetRow<ShipRow>(loadout.ship_item) is not { } row)
            return;
        m_name.Text = mate.name;
        m_ship.SetArguments(new LocalizedText(row.Name), loadout.ship_level);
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
            m_sign.Rect.AnchoredPosition = place with { X = Math.Min(place.X, (ground.Width - m_sign.Rect.Width) / 2 - RightMargin) };
    }

    public void Clicked()
    {
        if (FleetController.Instance?.FleetPeer is { } mate)
            People.Show(mate.id);
    }
}
