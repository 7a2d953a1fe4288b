namespace Zorth.Practice;

public enum CaptainActivity
{
    Away,
    Harbour,
    Battle,
}
