using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>On a button whose price stands beside it, not on it: an amount of a resource, or money.</summary>
public sealed class PricedBy : Behaviour, IPrice
{
    [Bound] private PriceLabel? m_label;
    [Bound] private Label? m_money;

    /// <summary>It costs money, whatever its labels say.</summary>
    public bool IsMoney { private get => field || m_money is { IsOn: true }; set; }

    public bool IsToPay => IsMoney || m_label is { IsOn: true, IsToPay: true };

    public bool IsDear => IsMoney || m_label is { IsOn: true, IsDear: true };
}
