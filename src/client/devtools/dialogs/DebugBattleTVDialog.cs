using Zorth.UI;

namespace Zorth.DevTools;

/// <summary>What to look for among the running battles. No server answers such a search yet.</summary>
public sealed class DebugBattleTVDialog : Dialog
{
    public static DebugBattleTVDialog Create() => GetInstance<DebugBattleTVDialog>(DialogAssets.Require(nameof(DebugBattleTVDialog)));
}
