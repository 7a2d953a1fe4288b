using Zorth.Engine;

namespace Zorth.UI;

/// <summary>Lets a button open the settings.</summary>
public sealed class OptionsButton : Behaviour
{
    public void OpenOptions() => OptionsDialog.Create().Show();
}
