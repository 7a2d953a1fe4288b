using Zorth.Client.Ui;

namespace Zorth.Client.Meta.Crews;

/// <summary>A dialog with all player levels and their rewards.</summary>
public sealed class CaptainJourneyDialog : Dialog
{
    [Door("journey")]
    public static void Open() => Create().Show();

    public static CaptainJourneyDialog Create() => GetInstance<CaptainJourneyDialog>(DialogAssets.Require(nameof(CaptainJourneyDialog)));
}
