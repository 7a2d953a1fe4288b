using System.Globalization;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Battle.Hud;

public sealed class FleetCommandMessage : HUDMessage
{
    [Bound] private FleetCommandIcon m_icon = null!;

    /// <summary>Reads markup, so names and texts from others are escaped.</summary>
    [Bound] private Label m_text = null!;

    public void Prepare(InstanceController.Player source, InstanceController.Player? target, Emote emote)
    {
        m_icon.Prepare(emote.action);
        m_text.Text = emote.custom_messageSpecified ? Markup.Escape(emote.custom_message!)
            : $"{Markup.Escape(source.Name)}: <color=white>{Markup.Escape(GetText(source, target, emote.action))}</color>";
    }

    public static string GetTextID(InstanceController.Player source, InstanceController.Player? target, Emote.Action action, bool isOtherTeamCapturing)
    {
        var id = "FLEET_COMMAND_" + action;
        if (target != null && action == Emote.Action.ATTACK)
            return id + "_TARGET";
        if (action == Emote.Action.CAPTURE && isOtherTeamCapturing)
            id += "_PROTECT";
        return target == null ? id : id + (target == source ? "_ME" : "_TARGET");
    }

    /// <summary>A call is about the ring that the caller is nearest to.</summary>
    private static bool IsOtherTeamCapturing(InstanceController.Player source) =>
        source.ActiveBoat is { } boat && CaptureRing.Instance?.IsOtherTeamCapturing(boat.Transform.Position) == true;

    private static string GetText(InstanceController.Player source, InstanceController.Player? target, Emote.Action action)
    {
        var text = Localization.Instance.Get(GetTextID(source, target, action, IsOtherTeamCapturing(source)));
        return target == null ? text : string.Format(CultureInfo.InvariantCulture, text, target.Name);
    }
}
