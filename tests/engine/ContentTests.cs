/*
 * Checks that templates, sprites, styles and animations load from a folder whose name holds a
 * percent code and an umlaut, by pointing Content.Root at such a folder and writing one small file
 * of each kind.
 */
namespace Zorth.Engine.Tests;

public class ContentTests
{
    /// <summary>Browsers leave such names when they save a file. The XML library takes a path for an address, and decodes it.</summary>
    [Fact]
    public void AFolderMayBeNamedLikeAnAddress()
    {
        var root = Content.Root;
        Content.Root = Directory.CreateTempSubdirectory("gullwake%20für").FullName;
        // What was read from the former root must be forgotten, or it could answer in place of the
        // new files. The finally block does the same on the way back, as the root is shared by all
        // tests.
        Templates.Forget();
        ControlStyle.Forget();
        try
        {
            void Write(string path, string text)
            {
                var file = new FileInfo(Path.Combine(Content.Root, path));
                file.Directory!.Create();
                using var writer = file.CreateText();
                writer.Write(text);
            }

            Write("templates/odd.xml", "<object name='odd'/>");
            Write("sprites/odd.xml", "<sprite size='4,4'/>");
            Write("sprites/styles.xml", "<styles><style name='odd'/></styles>");
            Write("animations/odd.xml", "<machine><state name='Shown'/></machine>");
            Assert.Equal("odd", Content.Load<SceneObject>("odd")?.Name);
            Assert.NotNull(Sprite.Load("odd"));
            Assert.Equal("odd", ControlStyle.Parse("odd").Name);
            Assert.NotNull(Content.Load<AnimationMachine>("odd"));
        }
        finally
        {
            Content.Root = root;
            Templates.Forget();
            ControlStyle.Forget();
        }
    }
}
