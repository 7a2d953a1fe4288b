namespace Zorth.Engine;

/// <summary>Gives its own object a size; comes before the controllers that place what is below.</summary>
public interface ILayoutSelfController : ILayoutController;
