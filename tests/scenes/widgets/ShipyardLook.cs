namespace Zorth.Scenes;

/// <summary>A whole screen out of the widgets, with many models in one picture.</summary>
public sealed class ShipyardLook : TestScene
{
    protected override void Show() => Add("shipyardLook");
}
