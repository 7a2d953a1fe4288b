using System.Collections;
using Zorth.Client.Audio;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;
using Vector2 = System.Numerics.Vector2;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Battle.Hud;

/// <summary>
/// The wheel from which players give commands to their team. It opens over its button, and a field is chosen by a drag or a second press. Holding the
/// pointer over a command of the outer ring opens a third ring, with the players whom it can be about. <see cref="FleetCommandKeys"/> work without the wheel.
/// </summary>
public sealed class FleetCommandSelection : Behaviour, IPointerPress, IPointerRelease, IDrag
{
    private const float DragThreshold = 10;
    private const float CooldownSeconds = 3.5f, CooldownThreshold = 7;
    private const float AnimationTime = 0.075f, LongPressTime = 0.5f;
    private const float Quarter = MathF.PI / 2;

    [Bound] private Colour m_defaultColor = Colour.White;
    [Bound] private Colour m_lockedColor = new(0.5f, 0.5f, 0.5f, 0.8f);
    [Bound] private Image m_commandButtonImage = null!;
    [Bound] private RectTransform m_commandButton = null!;
    [Bound] private RectTransform m_commandSelection = null!;

    /// <summary>The area that catches the pointer between the fields; larger than the whole wheel.</summary>
    [Bound] private RectTransform m_ground = null!;
    [Bound] private RectTransform m_innerButtonContainer = null!;
    [Bound] private RectTransform m_outerButtonContainer = null!;
    [Bound] private RectTransform m_outestButtonContainer = null!;
    [Bound] private List<FleetCommand> m_innerButtons = [];
    [Bound] private List<FleetCommand> m_outerButtons = [];
    [Bound] private List<FleetCommand> m_playerFleetCommands = [];
    private readonly List<FleetCommand> m_fleetCommands = [];
    private List<FleetCommand>? m_commands;
    private int? m_selection, m_primarySelection;

    /// <summary>The direction in which the wheel opens: 1 for left (X) and up (Y), -1 for right and down.</summary>
    private Vector2 m_side = Vector2.One;
    private float m_dragDelta, m_selectionScaleMultiplier;
    private bool m_dragging, m_initialClickReleased, m_open;

    /// <summary>The time when the penalty for frequent commands ends; each command extends it.</summary>
    private double m_penaltyEnd;
    private Routine? m_outestRingOpening;

    protected override void OnStart()
    {
        foreach (var command in Commands)
            command.Object.Active = IsUseful(command.Action);
        m_outerButtons.RemoveAll(command => !IsUseful(command.Action));
        m_fleetCommands.AddRange([.. m_innerButtons, .. m_outerButtons, .. m_playerFleetCommands]);
        m_selectionScaleMultiplier = m_commandButton.Width / m_commandSelection.Width;
        Arrange();
        m_commandSelection.LocalScale = new Vector3(m_selectionScaleMultiplier);
        m_commandSelection.Object.Active = false;
    }

    /// <summary>Arranges the fields of a ring over a quarter of a circle, in the direction in which the wheel opens.</summary>
    private void Arrange(List<FleetCommand> buttons, float radius, bool reversed)
    {
        for (var i = 0; i < buttons.Count; i++)
        {
            var (sin, cos) = MathF.SinCos(Quarter + ((reversed ? buttons.Count - 1 - i : i) + 0.5f) * Quarter / buttons.Count);
            buttons[i].Object.Rect.AnchoredPosition = new Vector2(cos, sin) * radius * m_side;
        }
    }

    private void Arrange()
    {
        Arrange(m_innerButtons, (m_commandButton.Width + m_innerButtonContainer.Width) / 2, false);
        Arrange(m_outerButtons, (m_innerButtonContainer.Width + m_outerButtonContainer.Width) / 2, false);
        Arrange(m_playerFleetCommands, (m_outerButtonContainer.Width + m_outestButtonContainer.Width) / 2, true);
        m_ground.Pivot = new Vector2((1 + m_side.X) / 2, (1 - m_side.Y) / 2);
    }

    /// <summary>How far a field reaches from the middle of the wheel, to the side or up and down.</summary>
    private static float Reach(FleetCommand field)
    {
        var (rect, at) = (field.Object.Rect, Vector2.Abs(field.Object.Rect.AnchoredPosition));
        return MathF.Max(at.X + rect.Width / 2, at.Y + rect.Height / 2);
    }

    /// <summary>Chooses the direction in which the window has room for the wheel. Returns the scale at which the wheel fits.</summary>
    private float FindRoom()
    {
        var screen = new Vector2(Device.ScreenWidth, Device.ScreenHeight);
        var middle = CanvasCameras.ToScreen(m_commandSelection.Position, GetInParents<Canvas>()?.Camera);
        var needed = m_fleetCommands.Max(Reach) * Object.Transform.WorldScale.X;
        // X is the way to the left.
        var (room, other) = (new Vector2(middle.X, screen.Y - middle.Y), new Vector2(screen.X - middle.X, middle.Y));
        m_side = new Vector2(room.X >= needed || room.X >= other.X ? 1 : -1, room.Y >= needed || room.Y >= other.Y ? 1 : -1);
        Arrange();
        return MathF.Min(1, MathF.Min(MathF.Max(room.X, other.X), MathF.Max(room.Y, other.Y)) / needed);
    }

    protected override void OnDisable()
    {
        // Closes the wheel, which would be half open otherwise when it is shown again.
        m_open = false;
        ScreenKeys.Release(this);
        ShowCoPilot(true);
        m_commandSelection.Object.Active = false;
        m_commandSelection.LocalScale = new Vector3(m_selectionScaleMultiplier);
    }

    /// <summary>Shows or hides the co-pilot's button, which the open wheel covers.</summary>
    private static void ShowCoPilot(bool shown)
    {
        if (CoPilotButton.Instance is { } button)
            button.Object.GetOrAdd<ControlGroup>().Opacity = shown ? 1 : 0;
    }

    /// <summary>The commands in the order of their keys, including those that this battle doesn't need.</summary>
    private List<FleetCommand> Commands => m_commands ??= [.. m_innerButtons, .. m_outerButtons];

    /// <summary>Whether a command makes sense in this battle: not every battle has a ring to capture.</summary>
    private static bool IsUseful(Emote.Action action) => action != Emote.Action.CAPTURE || PlayedMap.ArenaRules.Capture();

    /// <summary>Whether the player may give a command now. After too many of them they have to wait.</summary>
    private bool CanGiveCommand => m_penaltyEnd - GameTime.Time <= CooldownThreshold;

    protected override void OnUpdate()
    {
        if (m_open && ScreenKeys.UseEscape(this))
            Close();
        m_commandButtonImage.Colour = CanGiveCommand ? m_defaultColor : m_lockedColor;
    }

    public void OnPointerPress(PointerEvent e)
    {
        if (!CanGiveCommand)
            return;
        if (m_open)
        {
            OnDrag(e);
            return;
        }
        m_commandSelection.Object.Active = true;
        m_outestButtonContainer.Object.Active = false;
        m_dragDelta = 0;
        m_dragging = m_initialClickReleased = false;
        m_selection = m_primarySelection = null;
        m_open = true;
        ScreenKeys.Raise(this);
        ShowCoPilot(false);
        StopAllRoutines();
        StartRoutine(ScaleTo(FindRoom(), false));
        AudioPlayerWrapper.PostEvent("ui/ui_select");
        HighlightSelectedButton();
    }

    /// <summary>Gives a command without the wheel. An attack is about the locked target.</summary>
    /// <param name="at">The command's index among those of the inner and the outer ring.</param>
    public void GiveCommand(int at)
    {
        if (!CanGiveCommand || Commands.ElementAtOrDefault(at) is not { Action: var action } || !IsUseful(action))
            return;
        SendFleetCommand(action, action == Emote.Action.ATTACK ? Aiming.Instance?.GetTargeting().CurrentTarget?.Player : null);
        AudioPlayerWrapper.PostEvent("ui/ui_select");
        if (m_open)
            Close();
    }

    private int? GetSelectedIndex(PointerEvent e) =>
        CanvasCameras.ToLocal(m_commandSelection, e.Position, e.PressCamera, out var point)
            ? GetSelectedIndex(point * m_side, m_commandButton.Width, m_innerButtonContainer.Width, m_outerButtonContainer.Width, m_outestButtonContainer.Width,
                m_innerButtons.Count, m_outerButtons.Count, m_playerFleetCommands.Count)
            : null;

    /// <summary>The index of the field at a point relative to the wheel's middle; null if there is none. The rings cover the quarter from "up" to "left".</summary>
    public static int? GetSelectedIndex(Vector2 point, float button, float inner, float outer, float outest, int innerCount, int outerCount, int players)
    {
        var (distance, angle) = (point.Length(), MathF.Atan2(point.Y, point.X) - Quarter);
        int Field(int count) => (int)MathF.Floor(angle / (Quarter / count));
        if (distance <= button || distance > outest)
            return null;
        if (distance <= inner)
            return Math.Clamp(Field(innerCount), 0, innerCount - 1);
        if (distance <= outer)
            return innerCount + Math.Clamp(Field(outerCount), 0, outerCount - 1);
        return innerCount + outerCount + Math.Clamp(players - 1 - Field(players), 0, players - 1);
    }

    public void OnDrag(PointerEvent e)
    {
        if (!CanGiveCommand || !m_open)
            return;
        if (!m_initialClickReleased && !m_dragging)
        {
            m_dragDelta += e.Delta.Length();
            m_dragging = m_dragDelta > DragThreshold && CanvasCameras.ToLocal(m_commandButton, e.Position, e.PressCamera, out var point)
                && (point - m_commandButton.Rect.Centre).Length() > m_commandButton.Width;
        }
        var index = GetSelectedIndex(e);
        if (index == m_selection)
            return;
        m_selection = index;
        if (index is { } chosen)
        {
            var players = m_innerButtons.Count + m_outerButtons.Count;
            if (chosen >= players)
            {
                if (m_primarySelection != null)
                    OpenOutestRing(true);
            }
            else if (chosen >= m_innerButtons.Count)
            {
                m_primarySelection = chosen;
                OpenOutestRing(m_outestButtonContainer.Object.Active);
            }
            else
            {
                StopRoutine(m_outestRingOpening);
                m_primarySelection = null;
                m_outestButtonContainer.Object.Active = false;
            }
        }
        HighlightSelectedButton();
    }

    private void OpenOutestRing(bool instantly)
    {
        StopRoutine(m_outestRingOpening);
        m_outestRingOpening = StartRoutine(OpenOutestRingSteps(instantly));
    }

    private IEnumerator OpenOutestRingSteps(bool instantly)
    {
        if (!instantly)
            yield return Wait.Seconds(LongPressTime);
        m_outestButtonContainer.Object.Active = true;
        var action = m_fleetCommands[m_primarySelection!.Value].Action;
        var team = action == Emote.Action.ATTACK ? PlayedMap.EnemyTeam : PlayedMap.PlayerTeam;
        var players = (PlayedMap.ArenaInfo?.teams.ElementAtOrDefault((int)team)?.players ?? []).OrderBy(p => p.infamy).ThenBy(p => p.captain_level).ToArray();
        for (var i = 0; i < m_playerFleetCommands.Count; i++)
            m_playerFleetCommands[i].Prepare(action, players.ElementAtOrDefault(i), team);
        HighlightSelectedButton();
    }

    private void HighlightSelectedButton()
    {
        for (var i = 0; i < m_fleetCommands.Count; i++)
        {
            m_fleetCommands[i].SetHighlighted(i == m_selection || i == m_primarySelection);
            m_fleetCommands[i].HighlightSubMenuArrow(m_outestButtonContainer.Object.Active && i == m_primarySelection);
        }
    }

    public void OnPointerRelease(PointerEvent e)
    {
        if (!CanGiveCommand || !m_open)
            return;
        if (!m_dragging && !m_initialClickReleased)
        {
            m_selection = null;
            HighlightSelectedButton();
            m_initialClickReleased = true;
            return;
        }
        if (GetSelectedIndex(e) is { } index && IsShown(index) && m_fleetCommands[index].IsClickable())
        {
            var command = m_fleetCommands[index];
            SendFleetCommand(command.Action, command.PlayerID is { } id ? InstanceController.Instance?.Players.GetValueOrDefault(id) : null);
        }
        Close();
    }

    private void Close()
    {
        StopAllRoutines();
        StartRoutine(ScaleTo(m_selectionScaleMultiplier, true));
        m_open = false;
        ScreenKeys.Release(this);
        ShowCoPilot(true);
        m_selection = null;
        AudioPlayerWrapper.PostEvent("ui/ui_back");
    }

    /// <summary>Whether a field is visible: those of players only while their ring is open.</summary>
    private bool IsShown(int index) => index < m_innerButtons.Count + m_outerButtons.Count || m_outestButtonContainer.Object.Active;

    private IEnumerator ScaleTo(float to, bool hide)
    {
        var from = m_commandSelection.LocalScale.X;
        var start = GameTime.Time;
        while (true)
        {
            var share = Math.Clamp((float)(GameTime.Time - start) / AnimationTime, 0, 1);
            m_commandSelection.LocalScale = new Vector3(from + (to - from) * share);
            if (share >= 1)
                break;
            yield return Wait.EndOfFrame;
        }
        if (hide)
            m_commandSelection.Object.Active = false;
    }

    public void SendFleetCommand(Emote.Action action, InstanceController.Player? player)
    {
        FleetCommandController.SendFleetCommand(action, player);
        m_penaltyEnd = Math.Max(m_penaltyEnd, GameTime.Time) + CooldownSeconds;
    }
}
