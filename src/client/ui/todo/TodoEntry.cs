using System.Collections;
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Something that waits in the harbour for the player: a chest, an offer, an event, the daily gift.</summary>
public abstract class TodoEntry : Behaviour
{
    /// <summary>Lower ones stand higher in the list.</summary>
    public int Priority { get; protected set; }

    /// <summary>Shows what changed since it was last seen; the next entry waits for its end.</summary>
    public abstract IEnumerator AnimateProgress();

    /// <summary>Fills what is shown from what it is about.</summary>
    public abstract void Prepare();
}
