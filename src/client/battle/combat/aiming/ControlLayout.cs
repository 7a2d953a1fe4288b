using System.Numerics;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>Where a control of the battle's screen stands, and how large it is. Players can move them.</summary>
public readonly record struct ControlLayout(Vector2 Position, float Scale)
{
    public const string Stick = "controls.layout.joystick";
    public const string Fire = "controls.layout.fire";
    public const string LockTarget = "controls.layout.targetingbutton";
    public const string CoPilot = "controls.layout.copilotbutton";
    public const string FleetCommands = "controls.layout.fleetcommands";
    public const string Skills = "controls.layout.skills";
    public const string CancelFire = "controls.layout.cancel_fire";

    /// <summary>Where a control stands until the player moves it. What is counted from the right edge is negative.</summary>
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

    /// <summary>What the player chose, and the default for the rest.</summary>
    public static ControlLayout Stored(string id, float maxDefaultScale)
    {
        var (position, scale) = Default(id, Math.Clamp(UIScale.ScaleRaw, 1, maxDefaultScale));
        return new ControlLayout(
            new Vector2(ZorthPrefs.GetFloat(id + ".position.x", position.X), ZorthPrefs.GetFloat(id + ".position.y", position.Y)),
            ZorthPrefs.GetFloat(id + ".scale", scale));
    }

    /// <summary>Puts a control there, and into the window again if it would stand outside: other windows have had other shapes.</summary>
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
        var (window, its) = (canvas.Rect, Rect.Between(ToCanvas(control.Rect.Rect.Min), ToCanvas(control.Rect.Rect.Max)));
        var room = Vector2.Max(window.Max - its.Size, window.Min);
        control.Rect.AnchoredPosition += Vector2.Clamp(its.Min, window.Min, room) - its.Min;
    }

    /// <summary>The player took it off the screen, or may not have it.</summary>
    public static bool IsOff(string id) => ZorthPrefs.GetBool(id + ".disabled") || IsDisallowed(id);

    internal static bool IsDisallowed(string id) => ZorthPrefs.GetBool(id + ".disallowed");
}
