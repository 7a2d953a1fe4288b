namespace Zorth.UI;

/// <summary>Marks the component that tells of the rules for payments.</summary>
public interface IPaymentNotice;
