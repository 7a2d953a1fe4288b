namespace Zorth.Engine;

/// <summary>Takes pointers and shows nothing.</summary>
public sealed class HitArea : Graphic
{
    protected internal override void Build(UiMesh mesh) { }
}
