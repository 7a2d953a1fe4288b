namespace Zorth.Engine;

/// <summary>How the drawing of canvases handles a component. Kept in a field, since it is needed for thousands of components in each frame.</summary>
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
