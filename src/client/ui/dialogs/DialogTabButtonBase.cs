using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>The button of a <see cref="DialogTab"/>: it knows whether its page is the chosen one.</summary>
public class DialogTabButtonBase : Behaviour
{
    public bool IsChosen { get; private set; }

    public virtual void SetActive(bool active) => IsChosen = active;
}
