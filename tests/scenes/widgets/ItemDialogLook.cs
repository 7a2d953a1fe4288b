namespace Zorth.Scenes;

/// <summary>A dialog out of the widgets, over a screen.</summary>
public sealed class ItemDialogLook : TestScene
{
    protected override void Show()
    {
        Add("shipyardLook");
        Add("itemDialogLook");
    }
}
