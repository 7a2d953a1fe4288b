using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>One page of a dialog. Activating it deactivates the page that was shown before.</summary>
public class DialogTab : Behaviour
{
    [Bound] private DialogTabButtonBase? m_tabButton;
    [Bound] private Dialog? m_parent;

    public Action<DialogTab>? OnSelect { get; set; }

    protected Dialog? ParentDialog => m_parent ??= GetInParents<Dialog>();

    /// <summary>Selects the page again, as if it had just been activated.</summary>
    public void OnEnabled() => OnEnable();

    protected override void OnEnable()
    {
        if (ParentDialog is { } dialog)
        {
            if (dialog.CurrentTab is { } before && before != this && before.IsAlive())
                before.Object.Active = false;
            dialog.CurrentTab = this;
        }
        m_tabButton?.SetActive(true);
        OnSelect?.Invoke(this);
    }

    protected override void OnDisable() => m_tabButton?.SetActive(false);

    protected override void OnDestroy()
    {
        if (m_parent is { } dialog && dialog.CurrentTab == this)
            dialog.CurrentTab = null;
    }
}
