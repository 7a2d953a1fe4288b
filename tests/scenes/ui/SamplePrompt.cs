using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>Counts how often a prompt was held, and how often it was let go.</summary>
public sealed class SamplePrompt : Behaviour
{
    public int Held { get; private set; }

    public int Released { get; private set; }

    public void Hold() => Held++;

    public void LetGo() => Released++;
}
