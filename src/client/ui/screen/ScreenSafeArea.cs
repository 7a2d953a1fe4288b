using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>The part of the screen that no camera hole or rounded corner covers, in pixels.</summary>
public static class ScreenSafeArea
{
    public static Rect SafeArea
    {
        get
        {
            var (left, bottom, right, top) = Device.SafeArea;
            return new Rect(left, bottom, right - left, top - bottom);
        }
    }

    public static Vector2 ScreenSize => new(Device.ScreenWidth, Device.ScreenHeight);
}
