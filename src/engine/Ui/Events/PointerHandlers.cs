namespace Zorth.Engine;

// Components that implement one of these interfaces get the event if they are the nearest handler, from the object under the pointer upwards.

public interface IPointerPress { void OnPointerPress(PointerEvent e); }

/// <summary>Sent to the object that handled the press, even if it has been hidden.</summary>
public interface IPointerRelease { void OnPointerRelease(PointerEvent e); }

public interface IPointerClick { void OnPointerClick(PointerEvent e); }

/// <summary>Sent to all objects from the one under the pointer upwards.</summary>
public interface IPointerEnter { void OnPointerEnter(PointerEvent e); }

public interface IPointerLeave { void OnPointerLeave(PointerEvent e); }

/// <summary>Sent at the press, before a possible drag, to the object that handles <see cref="IDrag"/>.</summary>
public interface IPotentialDrag { void OnPotentialDrag(PointerEvent e); }

public interface IBeginDrag { void OnBeginDrag(PointerEvent e); }

/// <summary>Sent in each frame in which the pointer has moved. Only objects with this handler can be dragged.</summary>
public interface IDrag { void OnDrag(PointerEvent e); }

public interface IEndDrag { void OnEndDrag(PointerEvent e); }

/// <summary>Sent to the object under the pointer when a drag ends there, before <see cref="IEndDrag"/>.</summary>
public interface IDrop { void OnDrop(PointerEvent e); }

public interface IScroll { void OnScroll(PointerEvent e); }

/// <summary>Decides whether pointers can hit its object and those below it at a point.</summary>
public interface IPointerFilter { bool TakesPointerAt(System.Numerics.Vector2 screen, Camera? camera); }
