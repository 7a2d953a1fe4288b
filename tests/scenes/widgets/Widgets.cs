namespace Zorth.Scenes;

/// <summary>Every widget of content/templates/ui on one screen.</summary>
public sealed class Widgets : TestScene
{
    protected override void Show() => Add("widgets");
}
