using Zorth.Engine;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>The shop's screen with its pages. It is a view over the harbour: shown by switching it on, not on the stack of dialogs.</summary>
public sealed class IAPShopDialog : Dialog
{
    /// <summary>Where the player came from, for the statistics of purchases.</summary>
    public string Source { get; set; } = "";
}
