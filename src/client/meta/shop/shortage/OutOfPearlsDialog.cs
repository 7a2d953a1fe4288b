using Zorth.Data;
using Zorth.Engine;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>Tells how many pearls are missing.</summary>
public sealed class OutOfPearlsDialog : Dialog
{
    [Bound] private PriceLabel m_missing = null!;

    public static OutOfPearlsDialog Create(int missing)
    {
        var dialog = GetInstance<OutOfPearlsDialog>(DialogAssets.Require(nameof(OutOfPearlsDialog)));
        dialog.m_missing.Prepare(new Price(ResourceType.Type.HC, missing), overrideColor: true);
        return dialog;
    }

    public void OkClicked() => Close();
}
