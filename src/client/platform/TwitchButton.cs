/*
 * Hides its object at the start unless the configuration has a non-empty TWITCH_URL.
 */
using Zorth.Engine;
using Zorth.Tables;

namespace Zorth.Platform;

public sealed class TwitchButton : Behaviour
{
    protected override void OnStart() => Object.Active = !string.IsNullOrEmpty(StaticData.GetConfigStringOrDefault("TWITCH_URL", null));
}
