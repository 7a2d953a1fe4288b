namespace Zorth.Rules.Tables;

/// <summary>Where a product for money is offered.</summary>
public enum IAPContext
{
    IAPShop = 0,
    HubAndShopOffer = 1,
    EventTicketShop = 2,
}
