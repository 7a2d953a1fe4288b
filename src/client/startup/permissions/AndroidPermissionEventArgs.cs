/*
 * Carries the name of the permission that an event concerns.
 */
namespace Zorth.Client.Startup;

public class AndroidPermissionEventArgs(string permission) : EventArgs
{
    public string Permission => permission;
}
