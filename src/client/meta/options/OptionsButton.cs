using Zorth.Engine;

namespace Zorth.Client.Meta.Options;

/// <summary>Lets a button open the settings.</summary>
public sealed class OptionsButton : Behaviour
{
    public void OpenOptions() => OptionsDialog.Create().Show();
}
