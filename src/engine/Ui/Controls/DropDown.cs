using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// A control that opens a list of options and shows the selected one. The list is a copy of a child object with one row, which contains a toggle with a label and
/// perhaps an image. If it has a scroll view, it is as long as its options or the screen allow. Setting the value from code raises no event.
/// </summary>
[UpdateOrder(UpdateOrderAttribute.Typing)]
public class DropDown : Control, IPointerClick
{
    /// <param name="Text">Returns the text; called again when the language changes.</param>
    public sealed record Option(Func<string> Text, Sprite? Sprite = null)
    {
        public Option(string text, Sprite? sprite = null) : this(() => text, sprite) { }
    }

    [Bound] private Label? m_caption;
    [Bound] private Image? m_captionImage;
    [Bound] private SceneObject? m_list;
    [Bound] private SceneObject? m_row;
    [Bound] private int m_value;
    [Bound] private string[] m_texts = [];
    [Bound] private UiEvent<int> m_changed = new();
    private List<Option>? m_options;
    private SceneObject? m_open;
    private float m_captionHome = float.NaN;

    public UiEvent<int> Changed => m_changed;

    public IReadOnlyList<Option> Options => OptionList;

    private List<Option> OptionList => m_options ??= [.. m_texts.Select(t => new Option(t))];

    /// <summary>The index of the selected option; -1 for none.</summary>
    public int Value
    {
        get => m_value;
        set => Set(value, false);
    }

    public bool IsOpen => m_open.IsAlive();

    public void Set(int value, bool tell)
    {
        value = Math.Clamp(value, -1, OptionList.Count - 1);
        var differs = value != m_value;
        m_value = value;
        Show();
        if (differs && tell)
            m_changed.Invoke(value);
    }

    public void ClearOptions()
    {
        OptionList.Clear();
        Show();
    }

    public void Add(params IEnumerable<Option> options)
    {
        OptionList.AddRange(options);
        Show();
    }

    public void Add(string text, Sprite? sprite = null) => Add(new Option(text, sprite));

    protected internal override void OnEnable()
    {
        base.OnEnable();
        if (m_list.IsAlive())
            m_list.Active = false;
        Show();
    }

    protected internal override void OnDisable()
    {
        Close();
        base.OnDisable();
    }

    /// <summary>Closes the list on Escape, before the screen around it handles the key.</summary>
    protected internal override void OnUpdate()
    {
        if (IsOpen && Input.UseKey(Key.Escape))
            Close();
    }

    private void Show()
    {
        var chosen = m_value >= 0 && m_value < OptionList.Count ? OptionList[m_value] : null;
        m_caption?.SetText(chosen?.Text ?? (() => ""));
        if (m_captionImage != null)
        {
            m_captionImage.Sprite = chosen?.Sprite;
            m_captionImage.Enabled = chosen?.Sprite != null;
            if (m_caption is { HasObject: true })
            {
                if (float.IsNaN(m_captionHome))
                    m_captionHome = m_caption.Rect.OffsetMin.X;
                Indent(m_caption, m_captionHome, m_captionImage.Enabled ? m_captionImage : null);
            }
        }
    }

    /// <summary>Moves a text to the right of the image, if there is one.</summary>
    private static void Indent(Label label, float home, Image? picture) =>
        label.Rect.OffsetMin = label.Rect.OffsetMin with { X = picture == null ? home : picture.Rect.OffsetMin.X + picture.Rect.Width + 14 };

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (!Works)
            return;
        if (IsOpen)
            Close();
        else
            Open();
    }

    public void Open()
    {
        if (IsOpen || !m_list.IsAlive() || !m_row.IsAlive() || OptionList.Count == 0)
            return;
        var path = PathBetween(m_list, m_row);
        var open = m_list.Copy(m_list.Parent, "Open");
        m_open = open;
        // The list is in front of everything else, and a press beside it closes it.
        open.GetOrAdd<Canvas>().Order = (GetInParents<Canvas>()?.Order ?? 0) + 1000;
        AddBackdrop(open);
        var row = path.Length == 0 ? open : open.Find(path)!;
        row.Active = false;
        for (var i = 0; i < OptionList.Count; i++)
            AddRow(row, i);
        row.Destroy();
        open.Active = true;
        Layout.RebuildNow(open);
        KeepOnScreen(open.Rect);
    }

    private static string PathBetween(SceneObject above, SceneObject below)
    {
        var path = "";
        for (var o = below; o != above && o != null; o = o.Parent)
            path = path.Length == 0 ? o.Name : o.Name + "/" + path;
        return path;
    }

    private void AddBackdrop(SceneObject open)
    {
        var backdrop = new SceneObject("Backdrop", true);
        backdrop.AddComponent<HitArea>();
        backdrop.AddComponent<Button>().Clicked.Add(Close);
        backdrop.AddComponent<LayoutElement>().IgnoresLayout = true;
        backdrop.SetParent(open, false, 0);
        backdrop.Rect.SizeDelta = new Vector2(20000);
    }

    private void AddRow(SceneObject template, int index)
    {
        var option = OptionList[index];
        var row = template.Copy(template.Parent, $"Option {index}");
        var image = row.Find("Icon")?.Get<Image>();
        if (image != null)
        {
            image.Sprite = option.Sprite;
            image.Object.Active = option.Sprite != null;
        }
        if (row.GetInChildren<Label>(true) is { } label)
        {
            label.SetText(option.Text);
            Indent(label, label.Rect.OffsetMin.X, option.Sprite == null ? null : image);
        }
        if (row.GetInChildren<Toggle>(true) is { } toggle)
        {
            toggle.Value = index == m_value;
            toggle.Changed.Add(() => Choose(index));
        }
        else if (row.GetInChildren<Button>(true) is { } button)
        {
            button.Clicked.Add(() => Choose(index));
        }
        row.Active = true;
    }

    private void Choose(int index)
    {
        Close();
        Set(index, true);
    }

    /// <summary>If the list would reach below the screen, opens it to the side with more room and limits its length.</summary>
    private void KeepOnScreen(RectTransform list)
    {
        var view = list.Object.Get<ScrollView>();
        if (view?.Content is { } all)
            list.SetHeight(list.Height + all.Height - view.Viewport.Height);
        var camera = GetInParents<Canvas>()?.Camera;
        var (own, gap) = (Object.Rect, -list.AnchoredPosition.Y);
        float At(float y) => CanvasCameras.ToScreen(own.ToWorld(new Vector3(own.Rect.Centre.X, y, 0)), camera).Y;
        var unit = (At(own.Rect.Max.Y) - At(own.Rect.Min.Y)) / own.Height;
        var (below, above) = (At(own.Rect.Min.Y) / unit - 2 * gap, (Device.ScreenHeight - At(own.Rect.Max.Y)) / unit - 2 * gap);
        if (list.Height > below && above > below)
        {
            list.Pivot = list.Pivot with { Y = 0 };
            list.AnchorMin = list.AnchorMin with { Y = 1 };
            list.AnchorMax = list.AnchorMax with { Y = 1 };
            list.AnchoredPosition = list.AnchoredPosition with { Y = gap };
        }
        var room = Math.Max(below, above);
        if (view == null || list.Height <= room)
            return;
        list.SetHeight(room);
        // Scroll to the selected option.
        Layout.RebuildNow(list.Object);
        view.VerticalPosition = 1 - (float)Math.Max(0, m_value) / Math.Max(1, OptionList.Count - 1);
    }

    public void Close()
    {
        if (m_open.IsAlive())
            m_open.Destroy();
        m_open = null;
    }
}
