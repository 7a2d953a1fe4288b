using System.Globalization;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Battle.Hud;

/// <summary>A line that shows a command from a player of the team.</summary>
public sealed class FleetCommandMessage : HUDMessage
{
    [Bound] private FleetCommandIcon m_icon = null!;

    /// <summary>This label reads markup, so names and texts of other players must be escaped.</summary>
    [Bound] private Label m_text = null!;

    public void Prepare(InstanceController.Player source, InstanceController.Player? target, Emote emote)
    {
        m_icon.Prepare(emote.action);
        var id = GetTextID(source, target, emote.action, IsOtherTeamCapturing(source));
        m_text.SetText(() => emote.custom_messageSpecified ? Markup.Escape(emote.custom_message!)
            : $"{Markup.Escape(source.Name)}: <color=white>{Markup.Escape(GetText(id, target))}</color>");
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

    /// <summary>Whether the other team is capturing the ring nearest to the sender, which the command is about.</summary>
    private static bool IsOtherTeamCapturing(InstanceController.Player source) =>
        source.ActiveBoat is { } boat && CaptureRing.Instance?.IsOtherTeamCapturing(boat.Transform.Position) == true;

    private static string GetText(string id, InstanceController.Player? target)
    {
        var text = Localization.Instance.Get(id);
        return target == null ? text : string.Format(CultureInfo.InvariantCulture, text, target.Name);
    }
}
