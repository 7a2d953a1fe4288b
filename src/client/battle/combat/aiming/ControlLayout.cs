using System.Numerics;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>The position and scale of a control on the battle's screen, which players can change.</summary>
public readonly record struct ControlLayout(Vector2 Position, float Scale)
{
    public const string Stick = "controls.layout.joystick";
    public const string Fire = "controls.layout.fire";
    public const string LockTarget = "controls.layout.targetingbutton";
    public const string CoPilot = "controls.layout.copilotbutton";
    public const string FleetCommands = "controls.layout.fleetcommands";
    public const string Skills = "controls.layout.skills";
    public const string CancelFire = "controls.layout.cancel_fire";

    /// <summary>The layout of a control that the player hasn't moved. Negative positions count from the right edge.</summary>
    public static ControlLayout Default(string id, float scale)
    {
        var (safe, t) = (ScreenSafeArea.SafeArea, scale - 1);
        var (left, bottom, right) = (safe.Min.X, safe.Min.Y, ScreenSafeArea.ScreenSize.X - safe.Max.X);
        return id switch
        {
            Stick => new(new(left + 300 + 100 * t, bottom + 300 + 100 * t), scale),
            Fire => new(new(-400 - right - 250 * t, bottom + 350 + 100 * t), scale),
            LockTarget => new(new(-400 - right - 250 * t, bottom + 600 + 270 * t), scale),
            CoPilot => new(new(left + 400 + 250 * t, bottom + 600 + 270 * t), scale),
            FleetCommands => new(new(-40, 40), scale),
            Skills => new(new(-16 - right, 64), scale),
            CancelFire => new(new(-400 - right - 250 * t, bottom + 850 + 440 * t), scale),
            _ => default,
        };
    }

    /// <summary>The layout that the player has chosen, with defaults for what wasn't changed.</summary>
    public static ControlLayout Stored(string id, float maxDefaultScale)
    {
        var (position, scale) = Default(id, Math.Clamp(UIScale.ScaleRaw, 1, maxDefaultScale));
        return new ControlLayout(
            new Vector2(ZorthPrefs.GetFloat(id + ".position.x", position.X), ZorthPrefs.GetFloat(id + ".position.y", position.Y)),
            ZorthPrefs.GetFloat(id + ".scale", scale));
    }

    /// <summary>Applies a layout to a control. If it would be outside the window, whose shape may have changed, it is moved inside.</summary>
    public static void Place(SceneObject control, Vector2 position, float scale)
    {
        control.Transform.LocalScale = new Vector3(scale, scale, 1);
        control.Rect.AnchoredPosition = position;
        if (control.GetInParents<Canvas>()?.Object.Transform is not RectTransform canvas)
            return;
        Vector2 ToCanvas(Vector2 corner)
        {
            var point = canvas.ToLocal(control.Rect.ToWorld(new Vector3(corner, 0)));
            return new Vector2(point.X, point.Y);
        }
        var (window, bounds) = (canvas.Rect, Rect.Between(ToCanvas(control.Rect.Rect.Min), ToCanvas(control.Rect.Rect.Max)));
        var room = Vector2.Max(window.Max - bounds.Size, window.Min);
        control.Rect.AnchoredPosition += Vector2.Clamp(bounds.Min, window.Min, room) - bounds.Min;
    }

    /// <summary>Whether a control is hidden: by the player's choice, or because the options don't allow it.</summary>
    public static bool IsOff(string id) => ZorthPrefs.GetBool(id + ".disabled") || IsDisallowed(id);

    internal static bool IsDisallowed(string id) => ZorthPrefs.GetBool(id + ".disallowed");
}
