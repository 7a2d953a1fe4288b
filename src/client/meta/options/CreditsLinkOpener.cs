using System.Globalization;
using Zorth.Client.Social.Profiles;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Options;

/// <summary>Opens the profile of the player whose link in the text is clicked. A click beside the links closes the dialog on top.</summary>
public sealed class CreditsLinkOpener : Behaviour, IPointerClick
{
    public void OnPointerClick(PointerEvent e)
    {
        if (Require<Label>().LinkAt(e.PressPosition, e.PressCamera) is not { } link)
            DialogManager.Instance?.PopDialog();
        else if (uint.TryParse(link, NumberStyles.None, CultureInfo.InvariantCulture, out var player))
            PlayerInfoDialog.Create(player, false).Show();
    }
}
