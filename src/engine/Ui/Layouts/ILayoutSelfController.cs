namespace Zorth.Engine;

/// <summary>Implemented by components that set the size of their own object; called before those that arrange its children.</summary>
public interface ILayoutSelfController : ILayoutController;
