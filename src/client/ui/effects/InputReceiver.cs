using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>An invisible graphic that catches pointers.</summary>
public sealed class InputReceiver : Graphic
{
    protected override void Build(UiMesh mesh) { }
}
