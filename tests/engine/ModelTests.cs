using System.Diagnostics;
using System.Numerics;

namespace Zorth.Engine.Tests;

public class ModelTests
{
    [Fact]
    public void Every_recipe_builds_closed_at_every_level()
    {
        var library = ModelLibrary.Shared;
        Assert.Empty(library.Problems);
        var wrong = new List<string>();
        foreach (var name in library.Names)
        {
            var counts = new List<int>();
            var time = Stopwatch.StartNew();
            foreach (var level in Enum.GetValues<ModelLevel>())
            {
                try
                {
                    var model = library.Get(name, level);
                    counts.Add(model.Triangles);
                }
                catch (RecipeException e)
                {
                    wrong.Add(e.Message);
                }
            }
            Console.WriteLine($"{name}: {string.Join(' ', counts)}  {time.ElapsedMilliseconds} ms");
        }
        Assert.Empty(wrong);
    }
}
