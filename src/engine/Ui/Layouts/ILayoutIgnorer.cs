namespace Zorth.Engine;

/// <summary>Implemented by components that can exclude their object from the layout group above it.</summary>
public interface ILayoutIgnorer
{
    bool IgnoresLayout { get; }
}
