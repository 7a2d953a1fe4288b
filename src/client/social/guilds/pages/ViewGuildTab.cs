using Zorth.Client.Ui;

namespace Zorth.Client.Social.Guilds;

/// <summary>One page of the guild. Opening it closes the one beside it.</summary>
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
