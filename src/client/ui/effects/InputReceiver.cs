using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Catches pointers and shows nothing.</summary>
public sealed class InputReceiver : Graphic
{
    protected override void Build(UiMesh mesh) { }
}
