namespace Zorth.Engine;

/// <summary>What a component is to the drawing of a canvas; a field, because the walk over thousands of objects asks for it every frame.</summary>
internal enum UiPart : byte
{
    None,
    Graphic,
    Mask,
    Group,
    Canvas,
    Drawn,
    Control,
}
