namespace Zorth.Meta;

/// <summary>Whom the player has met, by name: messages often bring only an id.</summary>
public static class GroupController
{
    public static readonly Dictionary<uint, string> KnownUserNames = [];
}
