/*
 * Draws one field of the wheel and answers whether it can be chosen. Prepare fills the field with
 * a command, a player and a team, and runs again when that player dies. SetHighlighted turns the
 * state into colours; it asks IsClickable, which depends on IsTargetDead, so the look follows the
 * boat's HP at the time of the call. A field without a name label is treated as a plain command,
 * one with a label as a player.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Hud;

/// <summary>One field of the command wheel: a command, or a player whom the command can be about.</summary>
public sealed class FleetCommand : Behaviour
{
    private static readonly Colour s_defaultColourNoMultiImage = Colour.FromBytes(24, 33, 42, 224);
    private static readonly Colour s_lockedColour = Colour.FromBytes(155, 155, 155, 224);
    private static readonly Colour s_highlightedColour = Colour.FromBytes(0, 216, 29, 216);
    private static readonly Colour s_highlightedEnemyColour = Colour.FromBytes(238, 92, 66, 216);
    private static readonly Colour s_arrowDefaultColour = new(1, 1, 1, 0.5f);
    private static readonly Colour s_arrowExpandedColour = new(1, 1, 1);

    [Bound] private Emote.Action m_action = Emote.Action.ATTACK;
    [Bound] private Label? m_playerName;
    [Bound] private Image? m_shipIcon;
    [Bound] private SceneObject? m_killedIcon;
    [Bound] private Image? m_submenuArrow;
    [Bound] private Image m_background = null!;
    private ArenaInfo.Player? m_player;
    private uint m_team;
    private bool m_highlighted;

    public Emote.Action Action => m_action;

    public uint? PlayerID => m_player?.user_id;

    public void Prepare(Emote.Action action, ArenaInfo.Player? player, uint team)
    {
        (m_action, m_player, m_team) = (action, player, team);
        // Reads m_player, so it has to come after the assignment above.
        var dead = IsTargetDead();
        if (m_playerName != null)
            m_playerName.Text = player?.name ?? "";
        if (m_shipIcon != null)
        {
            var row = player != null ? BaseItemRow.GetRow<ShipRow>(player.ship) : null;
            m_shipIcon.Object.Active = row != null;
            m_shipIcon.Sprite = row != null ? ShipIcon.SmallIcon(row) : null;
            m_shipIcon.Colour = dead ? new Colour(0.4f, 0.4f, 0.4f) : Colour.White;
        }
        // An empty field counts as dead too, but shows no killed mark.
        m_killedIcon?.Active = dead && player != null;
        // The colours depend on the player and team just stored, so they are set again with the
        // highlight unchanged.
        SetHighlighted(m_highlighted);
    }

    private Colour PlayerColour => m_player?.user_id == PlayedMap.PlayerID ? ZorthColors.orange
        : m_team == PlayedMap.PlayerTeam ? ZorthColors.friendly : ZorthColors.enemy;

    protected override void OnEnable() => this.Listen(InstanceController.OnPlayerDeath, OnPlayerDeath);

    private void OnPlayerDeath(InstanceController.DeathReason reason, InstanceController.Player player, InstanceController.Player? killer, uint? weapon)
    {
        if (player.ID == PlayerID)
            Prepare(m_action, m_player, m_team);
    }

    /// <summary>
    /// A field without a player counts as dead, which makes spare player fields unclickable. A
    /// player who isn't found or has no active boat counts as alive.
    /// </summary>
    public bool IsTargetDead() => m_player == null
        || InstanceController.Instance?.Players.GetValueOrDefault(m_player.user_id)?.ActiveBoat is { HP: < 1 };

    public bool IsClickable() => m_playerName == null || !IsTargetDead();

    public void SetHighlighted(bool highlighted)
    {
        m_highlighted = highlighted;
        var clickable = IsClickable();
        if (m_playerName != null)
            m_playerName.Colour = clickable ? highlighted ? Colour.White : PlayerColour : highlighted ? new Colour(0.75f, 0.75f, 0.75f) : new Colour(0.5f, 0.5f, 0.5f);
        // Without a highlight the background is the same whether the field is clickable or not.
        // Grey marks a highlighted field that can't be chosen, and the enemy colour is only for
        // player fields of another team.
        m_background.Colour = !highlighted ? s_defaultColourNoMultiImage : !clickable ? s_lockedColour
            : m_playerName != null && m_team != PlayedMap.PlayerTeam ? s_highlightedEnemyColour : s_highlightedColour;
    }

    public void HighlightSubMenuArrow(bool highlight)
    {
        if (m_submenuArrow != null)
            m_submenuArrow.Colour = highlight ? s_arrowExpandedColour : s_arrowDefaultColour;
    }
}
