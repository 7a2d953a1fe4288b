namespace Zorth.Engine;

/// <summary>An invisible area that pointers can hit.</summary>
public sealed class HitArea : Graphic
{
    protected internal override void Build(UiMesh mesh) { }
}
