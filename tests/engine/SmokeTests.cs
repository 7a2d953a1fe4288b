/*
 * Passes whenever tests run at all, so its failure points to the setup.
 */
namespace Zorth.Engine.Tests;

public class SmokeTests
{
    [Fact]
    public void Runs() => Assert.Equal(4, 2 + 2);
}
