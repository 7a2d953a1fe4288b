using System.Numerics;

namespace Zorth.Engine;

/// <summary>
/// A text field. <see cref="Changed"/> is raised when the text changes, also by code; <see cref="Ended"/> when the player stops typing. If that is by Enter,
/// <see cref="Submitted"/> is raised before it.
/// </summary>
[UpdateOrder(UpdateOrderAttribute.Typing)]
public class InputField : Control, IPointerClick, IPotentialDrag, IBeginDrag, IDrag
{
    [Bound] private Label? m_label;
    [Bound] private Label? m_placeholder;
    [Bound] private string m_text = "";
    [Bound] private int m_limit;
    [Bound] private bool m_manyLines;
    [Bound] private bool m_hidden;
    [Bound] private InputKind m_kind;
    [Bound] private bool m_readOnly;
    [Bound] private UiEvent<string> m_changed = new();
    [Bound] private UiEvent<string> m_ended = new();
    [Bound] private UiEvent<string> m_submitted = new();

    private int m_caret, m_anchor;
    private double m_caretSince;
    private TextCaret? m_mark;
    private float m_homeX = float.NaN;

    public UiEvent<string> Changed => m_changed;
    public UiEvent<string> Ended => m_ended;
    public UiEvent<string> Submitted => m_submitted;

    /// <summary>
    /// A function that is called for each character that is typed or pasted, with the text so far, the index and the character. It returns the
    /// character to insert, or '\0' for none.
    /// </summary>
    public Func<string, int, char, char>? Filter { get; set; }

    /// <summary>The maximum length for typed text; 0 for no limit. Text set by code isn't limited.</summary>
    public int Limit { get => m_limit; set => m_limit = value; }
    public bool ManyLines { get => m_manyLines; set => m_manyLines = value; }
    public InputKind Kind { get => m_kind; set => m_kind = value; }

    /// <summary>Whether it shows dots instead of the text.</summary>
    public bool Hidden
    {
        get => m_hidden;
        set
        {
            m_hidden = value;
            ShowText();
        }
    }

    /// <summary>Whether Escape closes the screen at once while the field is empty, instead of only ending the typing.</summary>
    public bool SharesEscape { get; set; }

    /// <summary>Whether it is the only field of its screen. Then typing goes to it even if it doesn't have the focus.</summary>
    public bool IsOnlyField { get; set; }

    public Label? Label => m_label;
    public Label? Placeholder => m_placeholder;

    public string Text
    {
        get => m_text;
        set
        {
            value ??= "";
            if (value == m_text)
                return;
            m_text = value;
            Clamp();
            ShowText();
            m_changed.Invoke(value);
        }
    }

    /// <summary>Whether the field has the focus.</summary>
    public bool IsTyping { get; private set; }

    /// <summary>The position of the caret, which is also the end of the selection.</summary>
    public int Caret
    {
        get => m_caret;
        set
        {
            m_caret = m_anchor = Math.Clamp(value, 0, m_text.Length);
            Touched();
        }
    }

    private int From => Math.Min(m_caret, m_anchor);

    private int To => Math.Max(m_caret, m_anchor);

    public void Select(int from, int to)
    {
        m_anchor = Math.Clamp(from, 0, m_text.Length);
        m_caret = Math.Clamp(to, 0, m_text.Length);
        Touched();
    }

    public void SelectAll() => Select(0, m_text.Length);

    public void MoveToEnd() => Caret = m_text.Length;

    /// <summary>Gives the field the focus.</summary>
    public void Activate()
    {
        if (IsTyping || !Works)
            return;
        (Input.TypingInto as InputField)?.Deactivate();
        IsTyping = true;
        Input.TypingInto = this;
        if (m_label != null && m_mark == null)
        {
            var o = new SceneObject("Caret", true);
            o.AddComponent<TextCaret>().Field = this;
            o.SetParent(m_label.Object, false, 0);
            o.Rect.Fill();
            m_mark = o.Get<TextCaret>();
        }
        MoveToEnd();
        ShowText();
    }

    public void Deactivate()
    {
        if (!IsTyping)
            return;
        IsTyping = false;
        if (Input.TypingInto == this)
            Input.TypingInto = null;
        ShowText();
        m_ended.Invoke(m_text);
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        ShowText();
    }

    protected internal override void OnDisable()
    {
        Deactivate();
        base.OnDisable();
    }

    private void Clamp() => (m_caret, m_anchor) = (Math.Min(m_caret, m_text.Length), Math.Min(m_anchor, m_text.Length));

    private void ShowText()
    {
        if (m_label != null)
        {
            m_label.Text = m_text;
            m_label.Show(m_hidden ? new string('•', m_text.Length) : null);
        }
        if (m_placeholder != null)
            m_placeholder.Object.Active = m_text.Length == 0;
        Touched();
    }

    private void Touched()
    {
        m_caretSince = GameTime.RealTime;
        m_mark?.Redraw();
        KeepCaretInView();
    }

    /// <summary>Scrolls a long line so that the caret is visible.</summary>
    private void KeepCaretInView()
    {
        if (m_label == null || m_manyLines || !m_label.HasObject || m_label.Object.Parent?.Transform is not RectTransform window || window.Width <= 0)
            return;
        var rect = m_label.Rect;
        if (float.IsNaN(m_homeX))
            m_homeX = rect.AnchoredPosition.X;
        var moved = rect.AnchoredPosition.X - m_homeX;
        var layout = m_label.Placed;
        var caret = m_label.LineStart(0).X - rect.Rect.Min.X + layout.CaretAt(m_caret).X;
        var room = rect.Width;
        if (!IsTyping || layout.Width <= room)
            moved = 0;
        else if (caret + moved > room - 4)
            moved = room - 4 - caret;
        else if (caret + moved < 0)
            moved = -caret;
        rect.AnchoredPosition = rect.AnchoredPosition with { X = m_homeX + moved };
    }

    /// <summary>Adds the selection or the blinking caret to a mesh, in the label's coordinates.</summary>
    internal void BuildCaret(UiMesh mesh, Colour selection, Colour caret)
    {
        if (!IsTyping || m_label == null)
            return;
        var layout = m_label.Placed;
        var (first, last) = (layout.CaretAt(From), layout.CaretAt(To));
        for (var i = first.Line; i <= last.Line && i < layout.Lines.Count && From != To; i++)
        {
            var start = m_label.LineStart(i);
            var left = i == first.Line ? first.X : 0;
            var right = i == last.Line ? last.X : layout.Lines[i].Width;
            mesh.AddRectangle(new Rect(start.X + left, start.Y - layout.Lines[i].Height, right - left, layout.Lines[i].Height), selection);
        }
        var (line, x) = layout.CaretAt(m_caret);
        if ((GameTime.RealTime - m_caretSince) % 1 < 0.6 && line < layout.Lines.Count)
        {
            var start = m_label.LineStart(line);
            mesh.AddRectangle(new Rect(start.X + x - 1.5f, start.Y - layout.Lines[line].Height * 0.95f, 3, layout.Lines[line].Height * 0.9f), caret);
        }
    }

    private int IndexAt(PointerEvent e)
    {
        if (m_label == null || !CanvasCameras.ToLocal(m_label.Rect, e.Position, e.PressCamera, out var point))
            return m_caret;
        var layout = m_label.Placed;
        var line = 0;
        while (line < layout.Lines.Count - 1 && point.Y < m_label.LineStart(line).Y - layout.Lines[line].Height)
            line++;
        return Math.Clamp(layout.IndexAt(line, point.X - m_label.LineStart(line).X), 0, m_text.Length);
    }

    public override void OnPointerPress(PointerEvent e)
    {
        base.OnPointerPress(e);
        if (!IsTyping)
            return;
        if (e.ClickCount >= 3)
            SelectAll();
        else if (e.ClickCount == 2)
            Select(WordStart(IndexAt(e)), WordEnd(IndexAt(e)));
        else if (Input.IsHeld(Key.LeftShift, Key.RightShift))
            Select(m_anchor, IndexAt(e));
        else
            Caret = IndexAt(e);
    }

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (IsTyping)
            return;
        Activate();
        Caret = IndexAt(e);
    }

    public virtual void OnPotentialDrag(PointerEvent e) { }

    public virtual void OnBeginDrag(PointerEvent e)
    {
        if (!IsTyping)
            e.CancelDrag();
    }

    public virtual void OnDrag(PointerEvent e)
    {
        if (IsTyping && e.ClickCount < 2)
            Select(m_anchor, IndexAt(e));
    }

    protected internal override void OnUpdate()
    {
        // A space doesn't start typing, since it also presses buttons.
        if (IsOnlyField && Input.TypingInto == null && Input.Typed.Any(typed => typed != ' '))
        {
            // Keep the selection, so that the typed text replaces it.
            var (from, to) = (m_anchor, m_caret);
            Activate();
            Select(from, to);
        }
        if (!IsTyping)
            return;
        if (!Works || Input.TypingInto != this)
        {
            Deactivate();
            return;
        }
        m_mark?.Redraw();
        // Ignore keys that were pressed before the player could see the field.
        if (IsOnlyField && !Presses.CountsKeys(Object))
            Input.ForgetKeys();
        else
            TakeKeys();
        if (!IsTyping)
            return;
        if (SharesEscape && m_text.Length == 0 ? Input.WasPressed(Key.Escape) : Input.UseKey(Key.Escape))
            Deactivate();
    }

    private void TakeKeys()
    {
        // In a slow frame the last letter and the key that ends the typing can come together.
        var ends = Input.Repeats.Contains(Key.Enter) || Input.Repeats.Contains(Key.Tab);
        if (ends)
            TakeTyped();
        foreach (var key in Input.Repeats)
        {
            if (IsTyping)
                Press(key);
        }
        if (IsTyping && !ends)
            TakeTyped();
    }

    private void TakeTyped()
    {
        if (Input.Typed.Count > 0 && !Input.IsHeld(Key.LeftControl, Key.LeftSuper))
            Insert(string.Concat(Input.Typed));
    }

    /// <summary>Moves the focus to the next or previous field, in reading order. Fields that are covered belong to other screens and are skipped.</summary>
    private void MoveFocus(int step)
    {
        var fields = Scenes.FindAll<InputField>().Where(field => field == this || field.Works && Pointers.ObjectAt(Pointers.MiddleOf(field.Object))?.GetInParents<InputField>() == field)
            .OrderByDescending(field => MathF.Round(Pointers.MiddleOf(field.Object).Y)).ThenBy(field => Pointers.MiddleOf(field.Object).X).ToList();
        var next = fields[(fields.IndexOf(this) + step + fields.Count) % fields.Count];
        if (next == this)
            return;
        // In the next frame, or the next field would handle this key too.
        MainThread.Post(() =>
        {
            next.Activate();
            next.SelectAll();
        });
    }

    private void Press(Key key)
    {
        var control = Input.IsHeld(Key.LeftControl, Key.RightControl) || Input.IsHeld(Key.LeftSuper, Key.RightSuper);
        var shift = Input.IsHeld(Key.LeftShift, Key.RightShift);
        if (control && KeyNames.IsLetter(key))
            key = KeyNames.ToAmericanKey(key);
        switch (key)
        {
            case Key.A when control:
                SelectAll();
                break;
            case Key.C or Key.X when control:
                if (From < To && !m_hidden)
                    Device.Clipboard = m_text[From..To];
                if (key == Key.X && !m_hidden)
                    Replace(From, To, "");
                break;
            case Key.V when control:
                Insert(Device.Clipboard ?? "");
                break;
            case Key.Left:
                Move(From < To && !shift ? From : control ? WordStart(m_caret - 1) : Before(m_caret), shift);
                break;
            case Key.Right:
                Move(From < To && !shift ? To : control ? WordEnd(m_caret + 1) : After(m_caret), shift);
                break;
            case Key.Home:
                Move(control ? 0 : LineEdge(false), shift);
                break;
            case Key.End:
                Move(control ? m_text.Length : LineEdge(true), shift);
                break;
            case Key.Up or Key.Down:
                Move(OtherLine(key == Key.Up ? -1 : 1), shift);
                break;
            case Key.Backspace:
                Replace(From < To ? From : control ? WordStart(m_caret - 1) : Before(m_caret), To, "");
                break;
            case Key.Delete:
                Replace(From, From < To ? To : control ? WordEnd(m_caret + 1) : After(m_caret), "");
                break;
            case Key.Tab:
                MoveFocus(shift ? -1 : 1);
                break;
            case Key.Enter when m_manyLines && !control:
                Insert("\n");
                break;
            case Key.Enter:
                m_submitted.Invoke(m_text);
                Deactivate();
                // Without a listener the key is left to the screen.
                if (m_submitted.HasListeners)
                    Input.UseKey(Key.Enter);
                break;
        }
    }

    private void Move(int to, bool selects)
    {
        if (selects)
            Select(m_anchor, to);
        else
            Caret = to;
    }

    // A character can consist of two chars: the caret never goes between them.
    private int Before(int at) => at >= 2 && char.IsLowSurrogate(m_text[at - 1]) ? at - 2 : Math.Max(0, at - 1);

    private int After(int at) => at + 1 < m_text.Length && char.IsHighSurrogate(m_text[at]) ? at + 2 : Math.Min(m_text.Length, at + 1);

    private int WordStart(int at)
    {
        at = Math.Clamp(at, 0, m_text.Length);
        while (at > 0 && at < m_text.Length && !char.IsLetterOrDigit(m_text[at]))
            at--;
        while (at > 0 && char.IsLetterOrDigit(m_text[at - 1]))
            at--;
        return at;
    }

    private int WordEnd(int at)
    {
        at = Math.Clamp(at, 0, m_text.Length);
        while (at < m_text.Length && !char.IsLetterOrDigit(m_text[at]))
            at++;
        while (at < m_text.Length && char.IsLetterOrDigit(m_text[at]))
            at++;
        return at;
    }

    private int LineEdge(bool end)
    {
        if (m_label == null || !m_manyLines)
            return end ? m_text.Length : 0;
        var layout = m_label.Placed;
        var line = layout.CaretAt(m_caret).Line;
        return Math.Clamp(layout.IndexAt(line, end ? float.MaxValue : 0), 0, m_text.Length);
    }

    private int OtherLine(int by)
    {
        if (m_label == null || !m_manyLines)
            return by < 0 ? 0 : m_text.Length;
        var layout = m_label.Placed;
        var (line, x) = layout.CaretAt(m_caret);
        if (line + by < 0 || line + by >= layout.Lines.Count)
            return by < 0 ? 0 : m_text.Length;
        return Math.Clamp(layout.IndexAt(line + by, x), 0, m_text.Length);
    }

    /// <summary>Replaces the selection by a text, as if it had been typed.</summary>
    public void Insert(string text)
    {
        if (m_readOnly || text.Length == 0)
            return;
        var (before, after) = (m_text[..From], m_text[To..]);
        var made = new System.Text.StringBuilder(before);
        foreach (var typed in text)
        {
            if (m_limit > 0 && made.Length + after.Length >= m_limit)
                break;
            var character = Take(made.ToString() + after, made.Length, typed);
            if (character != '\0')
                made.Append(character);
        }
        // If the filter rejects everything, the selection stays.
        if (made.Length == before.Length)
            return;
        // If the limit or the filter has split a surrogate pair, remove the rest of it.
        if (made.Length > 0 && char.IsHighSurrogate(made[^1]))
            made.Length--;
        var caret = made.Length;
        var whole = made.Append(after).ToString();
        SetTyped(whole, caret);
    }

    private char Take(string text, int at, char typed)
    {
        if (typed is '\r' || typed == '\n' && !m_manyLines || char.IsControl(typed) && typed is not ('\n' or '\t'))
            return '\0';
        var allowed = m_kind switch
        {
            InputKind.Whole => char.IsAsciiDigit(typed) || typed == '-' && at == 0,
            InputKind.Number => char.IsAsciiDigit(typed) || typed == '-' && at == 0 || typed == '.' && !text.Contains('.'),
            _ => true,
        };
        return !allowed ? '\0' : Filter?.Invoke(text, at, typed) ?? typed;
    }

    private void Replace(int from, int to, string with)
    {
        if (!m_readOnly && from < to)
            SetTyped(m_text[..from] + with + m_text[to..], from + with.Length);
    }

    private void SetTyped(string text, int caret)
    {
        if (text == m_text)
        {
            Caret = caret;
            return;
        }
        m_text = text;
        m_caret = m_anchor = caret;
        ShowText();
        m_changed.Invoke(text);
    }
}
