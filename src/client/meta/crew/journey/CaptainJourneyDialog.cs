using Zorth.Client.Ui;

namespace Zorth.Client.Meta.Crews;

/// <summary>The captain's journey, opened from the harbour.</summary>
public sealed class CaptainJourneyDialog : Dialog
{
    [Door("journey")]
    public static void Open() => Create().Show();

    public static CaptainJourneyDialog Create() => GetInstance<CaptainJourneyDialog>(DialogAssets.Require(nameof(CaptainJourneyDialog)));
}
