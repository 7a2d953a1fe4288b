namespace Zorth.Practice;

/// <summary>A quest boost that a guild's members have: since when, by what factor, and in how many battles of each member.</summary>
public sealed record ActiveGuildBoost(DateTimeOffset Since, float Speed, int Battles);
