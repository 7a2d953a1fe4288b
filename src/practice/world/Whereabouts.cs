/*
 * Distinguishes three states; Away is 0, hence the default value.
 */
namespace Zorth.Practice;

public enum Whereabouts
{
    Away,
    Harbour,
    Battle,
}
