using Zorth.Engine;

namespace Zorth.Client.Meta.Options;

/// <summary>Lets a button open the options.</summary>
public sealed class OptionsButton : Behaviour
{
    public void OpenOptions() => OptionsDialog.Create().Show();
}
