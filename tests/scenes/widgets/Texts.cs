namespace Zorth.Scenes;

/// <summary>Everything that a label can do.</summary>
public sealed class Texts : TestScene
{
    protected override void Show() => Add("texts");
}
