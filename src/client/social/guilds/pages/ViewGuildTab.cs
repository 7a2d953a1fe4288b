using Zorth.Client.Ui;

namespace Zorth.Client.Social.Guilds;

/// <summary>Base of the guild's pages. Opening one closes the others.</summary>
public abstract class ViewGuildTab : DialogTab
{
    protected override void OnEnable()
    {
        foreach (var other in Object.Parent!.Children.ToArray())
        {
            if (other != Object)
                other.Active = false;
        }
        base.OnEnable();
    }
}
