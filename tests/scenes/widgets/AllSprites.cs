/*
 * Lays the sprites out in a grid, one step per page. Show cuts the paths into pages and draws the
 * first at once; each later step hands the same panel to ShowPage, which empties it before
 * building its cells.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>Every sprite of content/sprites with its name, page by page.</summary>
public sealed class AllSprites : TestScene
{
    private const int Columns = 14, Rows = 7;

    protected override void Show()
    {
        var paths = Sprite.AllPaths().Chunk(Columns * Rows).ToArray();
        var page = Add("ui/panel");
        page.Rect.Fill(20);
        ShowPage(page, paths[0]);
        for (var i = 1; i < paths.Length; i++)
        {
            // Taken inside the loop, because the step runs later, when i has already reached
            // paths.Length.
            var next = paths[i];
            Then($"page {i + 1}", () => ShowPage(page, next));
        }
    }

    private static void ShowPage(SceneObject page, string[] paths)
    {
        page.DestroyChildren();
        for (var i = 0; i < paths.Length; i++)
        {
            // Row 0 is at the top, while anchors count from the bottom: index 15 is column 1, row
            // 1, so its cell spans 1/14 to 2/14 across and 5/7 to 6/7 up.
            var cell = SceneObject.Create(paths[i], page);
            (cell.Rect.AnchorMin, cell.Rect.AnchorMax) = (new Vector2(i % Columns, Rows - 1 - i / Columns) / new Vector2(Columns, Rows),
                new Vector2(i % Columns + 1, Rows - i / Columns) / new Vector2(Columns, Rows));
            cell.Rect.SizeDelta = new Vector2(-12);
            var picture = SceneObject.Create("Picture", cell);
            var image = picture.AddComponent<Image>();
            image.Sprite = Sprite.Load(paths[i]);
            image.KeepsShape = true;
            picture.Rect.Fill(6);
            // Raises the lower edge after Fill has set it, leaving room for the name, 36 high.
            picture.Rect.OffsetMin = new Vector2(6, 44);
            var name = SceneObject.Create("Name", cell);
            (name.Rect.AnchorMin, name.Rect.AnchorMax, name.Rect.Pivot) = (Vector2.Zero, Vector2.UnitX, new Vector2(0.5f, 0));
            name.Rect.SizeDelta = new Vector2(0, 36);
            name.AddComponent<Label>(l => (l.Text, l.Size, l.MinSize) = (paths[i], 26, 17));
        }
    }
}
