using System.Numerics;

namespace Zorth.Engine;

/// <summary>Draws sprites into textures of their own, for pictures that fill the screen. The background is there at once, the rest is drawn when they are first used.</summary>
internal static class SpriteTextures
{
    public static Texture? Read(string path)
    {
        // An image file takes precedence over a recipe.
        if (Content.ReadBytes(Path.HasExtension(path) ? path : path + ".jpg") is { } file)
            return Texture.FromFile(file);
        if (Sprite.Load(path)?.Recipe is not { } recipe)
            return null;
        var (width, height) = ((int)recipe.Size.X, (int)recipe.Size.Y);
        var ground = recipe.Layers.TakeWhile(layer => layer is BoxLayer).ToList();
        var texture = new Texture(width, height, ground.Count > 0 ? Draw(recipe, ground) : default(ReadOnlySpan<byte>)) { Name = path };
        if (Gpu.IsReady && ground.Count < recipe.Layers.Count)
        {
            texture.FirstUse = () => Task.Run(() =>
            {
                try
                {
                    var pixels = Draw(recipe, recipe.Layers);
                    MainThread.Post(() => texture.Update(pixels));
                }
                catch (FormatException e)
                {
                    Log.Error($"{path}: {e.Message}");
                }
            });
        }
        return texture;
    }

    private static byte[] Draw(SpriteRecipe recipe, List<SpriteLayer> layers)
    {
        using var paper = new PixelPaper((int)recipe.Size.X, (int)recipe.Size.Y, Vector2.Zero, Vector2.One, 1);
        foreach (var layer in layers)
            layer.Draw(paper, recipe.Size);
        return paper.ToBytes();
    }
}
