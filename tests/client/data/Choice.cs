/*
 * Gives tests an enum whose values skip from 2 to 9.
 */
namespace Zorth.Client.Tests;

public enum Choice
{
    UNSPECIFIED = 0,
    ONE = 1,
    TWO = 2,
    FALLBACK = 9,
}
