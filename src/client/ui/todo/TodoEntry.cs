using System.Collections;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>An entry in the harbour's list of things that wait for the player: a chest, an offer, an event, the daily gift.</summary>
public abstract class TodoEntry : Behaviour
{
    /// <summary>Its place in the list: entries with lower numbers come first.</summary>
    public int Priority { get; protected set; }

    /// <summary>Animates what has changed since the entry was last seen. The next entry starts when this has ended.</summary>
    public abstract IEnumerator AnimateProgress();

    /// <summary>Updates the entry's display when it is added to the list.</summary>
    public abstract void Prepare();
}
