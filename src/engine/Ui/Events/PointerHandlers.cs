namespace Zorth.Engine;

// Whoever implements one of these gets the event if it is the nearest handler upwards from what lies under the pointer.

public interface IPointerPress { void OnPointerPress(PointerEvent e); }

/// <summary>Comes to whoever took the press, even if it was hidden since.</summary>
public interface IPointerRelease { void OnPointerRelease(PointerEvent e); }

public interface IPointerClick { void OnPointerClick(PointerEvent e); }

/// <summary>Comes to all objects from the one under the pointer upwards.</summary>
public interface IPointerEnter { void OnPointerEnter(PointerEvent e); }

public interface IPointerLeave { void OnPointerLeave(PointerEvent e); }

/// <summary>At the press, to whoever handles <see cref="IDrag"/>: a drag may follow.</summary>
public interface IPotentialDrag { void OnPotentialDrag(PointerEvent e); }

public interface IBeginDrag { void OnBeginDrag(PointerEvent e); }

/// <summary>Every frame in which the pointer moved. Only who implements this can be dragged.</summary>
public interface IDrag { void OnDrag(PointerEvent e); }

public interface IEndDrag { void OnEndDrag(PointerEvent e); }

/// <summary>To what lies under the pointer when a drag ends over it; comes before the end of the drag.</summary>
public interface IDrop { void OnDrop(PointerEvent e); }

public interface IScroll { void OnScroll(PointerEvent e); }

/// <summary>Takes part in every test of what lies under a pointer: one on the way up that says no hides what is below it there.</summary>
public interface IPointerFilter { bool TakesPointerAt(System.Numerics.Vector2 screen, Camera? camera); }
