using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Tells what a button costs whose price label isn't on the button itself but beside it.</summary>
public sealed class PricedBy : Behaviour, IPrice
{
    [Bound] private PriceLabel? m_label;
    [Bound] private Label? m_money;

    /// <summary>Whether the button costs real money. Set it if no label says so.</summary>
    public bool IsMoney { private get => field || m_money is { IsOn: true }; set; }

    public bool IsToPay => IsMoney || m_label is { IsOn: true, IsToPay: true };

    public bool IsValuable => IsMoney || m_label is { IsOn: true, IsValuable: true };
}
