/*
 * Keeps a sign with a short instruction over one flag, and an arrow at the HUD for it.
 * Flag.Prepare creates it and hands over the flag. The events of ArenaController choose the text
 * and decide whether this player carries the flag; OnLateUpdate then places the sign each frame,
 * at the flag or, for the carrier, at the home base. ShowSide sets colours and text afresh at the
 * start and when the observed team changes.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows what to do about a flag, above the flag or above the base where the player must bring it. An arrow points there if it isn't in view.</summary>
[UpdateOrder(UpdateOrders.Signs)]
public sealed class FlagIndicator : Behaviour
{
    private const float DeliverScreenOffset = 1.7f * PlayerIndicators.Unit;
    private const float ArrowScale = 1.35f;
    private const float HeightOverFlag = 80;

    /// <summary>The smallest scale of the text, so that it can be read however far the flag is.</summary>
    private const float MinTextScale = 0.85f;

    /// <summary>The room above the text that is left for the one that tells the player to deliver the other flag.</summary>
    private const float RoomAbove = 130;

    [Bound] private TextLocalizer m_action = null!;
    [Bound] private SceneObject m_flagGroup = null!;
    [Bound] private SceneObject m_hudGroup = null!;
    [Bound] private SceneObject m_arrow = null!;
    [Bound] private Image m_flagSprite = null!;
    [Bound] private Image m_hudFlagSprite = null!;
    [Bound] private Image m_hudArrowSprite = null!;
    private Flag m_flag = null!;
    private bool m_isAttachedToSelf;

    public void Prepare(Flag flag)
    {
        m_flag = flag;
        m_hudGroup.Active = false;
        ShowSide();
    }

    private void ShowSide()
    {
        m_action.Text.Colour = m_flagSprite.Colour = m_hudFlagSprite.Colour = m_hudArrowSprite.Colour = m_flag.IsOwn ? ZorthColors.friendly : ZorthColors.enemy;
        m_action.TextID = m_flag.IsOwn ? "MI_DEFEND" : "MI_CAPTURE";
        m_action.Object.Active = true;
        // The events only tell of changes, so a flag that is already away needs its text from the
        // current state. An enemy flag that lies in the water keeps "MI_CAPTURE", set above.
        var flags = ArenaController.Instance?.Flags;
        if (flags?.GetValueOrDefault(m_flag.Team) is not { InBase: false } state)
            return;
        if (m_flag.IsOwn)
            ShowAction("MI_RETURN", IsReturnable);
        else if (state.State == ArenaController.FlagState.Status.ON_PLAYER)
            ShowAction("MI_ESCORT", true);
    }

    protected override void OnEnable()
    {
        this.Listen(PlayedMap.OnObservedTeamChanged, ShowSide);
        this.Listen(ArenaController.PlayerHasFlag, OnTaken);
        this.Listen(ArenaController.PlayerLostFlag, OnLost);
        this.Listen(ArenaController.FlagInBase, OnHome);
    }

    private void ShowAction(string text, bool shown)
    {
        m_action.TextID = text;
        m_action.Object.Active = shown;
    }

    /// <summary>
    /// Under rules without returning, the text of an own flag that is away is hidden, as the player
    /// can do nothing with it.
    /// </summary>
    private static bool IsReturnable => PlayedMap.ArenaRules is { returnable_flag: true };

    private void OnTaken(uint player, uint team)
    {
        if (team != m_flag.Team)
            return;
        // True only for the other team's flag in this player's hands. It moves the sign to the
        // home base in OnLateUpdate.
        m_isAttachedToSelf = !m_flag.IsOwn && player == PlayedMap.PlayerID;
        if (m_flag.IsOwn)
            ShowAction("MI_RETURN", IsReturnable);
        else
            ShowAction(m_isAttachedToSelf ? "MI_DELIVER" : "MI_ESCORT", true);
    }

    private void OnLost(uint player, uint team)
    {
        if (team != m_flag.Team)
            return;
        // Only the loss by this player ends the delivery.
        if (player == PlayedMap.PlayerID)
            m_isAttachedToSelf = false;
        if (m_flag.IsOwn)
            ShowAction("MI_RETURN", IsReturnable);
        else
            ShowAction("MI_CAPTURE", true);
    }

    private void OnHome(uint team)
    {
        if (team == m_flag.Team)
            ShowAction(m_flag.IsOwn ? "MI_DEFEND" : "MI_CAPTURE", true);
    }

    protected override void OnLateUpdate()
    {
        if (Camera.Main is not { } camera || PlayerIndicators.Instance is not { } signs || !m_flag.IsAlive())
            return;
        var target = m_flag.MeshRoot.Transform;
        var height = m_flag.Height;
        // The carrier needs the way home and not the flag that trails behind the ship. The base's
        // transform doesn't follow the waves as the flag's mesh does, so their height is added
        // here.
        if (m_isAttachedToSelf && ArenaController.Instance?.TeamBases.GetValueOrDefault(PlayedMap.PlayerTeam) is { } home)
        {
            target = home.Transform;
            height += SubdivisionWater.Instance?.Height(target.Position.X, target.Position.Z) ?? 0;
        }
        var place = target.Position;
        // A place behind the camera has no useful position on the HUD, so the group is hidden and
        // the rest is skipped.
        m_flagGroup.Active = PlayerIndicators.IsAhead(place);
        if (m_flagGroup.Active)
        {
            var scale = PlayerIndicators.ScaleAt(Vector3.Distance(place, camera.Transform.Position));
            var at = signs.TransformWorldToHUD(target.ToWorld(new Vector3(0, height, 0)));
            // The sign may not leave the upper edge. The deliver sign is raised by its offset and
            // may reach 80 below the top; others stop at 210 below it, so that the two don't cover
            // each other when both are at the limit.
            at.Y = MathF.Min(at.Y + (m_isAttachedToSelf ? DeliverScreenOffset * scale : 0), signs.Top - HeightOverFlag - (m_isAttachedToSelf ? 0 : RoomAbove));
            m_flagGroup.Transform.LocalPosition = at with { Z = 0 };
            var width = MathF.Max(m_action.Object.Active ? m_action.Text.PreferredWidth : 0, m_flagSprite.Rect.Width) * scale;
            // Reserves the room from the lower edge of the flag's picture to 80 scaled units above
            // its middle. With a picture 40 high and a scale of 0.5, that is from 10 below to 40
            // above. A hidden text adds no width.
            signs.Crowd?.Reserve(new Rect(at.X - width / 2, at.Y - m_flagSprite.Rect.Height / 2 * scale, width, (m_flagSprite.Rect.Height / 2 + HeightOverFlag) * scale));
            m_flagGroup.Transform.LocalScale = new Vector3(scale, scale, 1);
            // Makes up for the group's scale when that is below 0.85: at 0.5 the text gets 1.7,
            // which together gives 0.85. At 0.85 or more it stays 1.
            m_action.Transform.LocalScale = new Vector3(MathF.Max(1, MinTextScale / scale));
            // Hidden before and after the battle, when there are large texts in its place.
            m_action.Text.Alpha = ArenaController.Instance is { IsBattleState: false } ? 0 : 1;
        }
        // The arrow is handled apart from the group above, since it matters when the place is out
        // of view. Without an own ship it keeps its last state.
        if (InstanceController.Instance?.CurrentPlayerBoat is { } own)
            m_hudGroup.Active = signs.PointTo(place, own, m_hudGroup.Transform, m_arrow.Transform, ArrowScale);
    }
}
