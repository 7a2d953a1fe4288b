using System.Collections;
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>Requests the required permissions from the system, one after the other. Before each request an event lets the game explain it to the player.</summary>
public sealed class AndroidPermissionsPlugin : Behaviour
{
    private const string AskedKey = "PERMISSION_REQUESTED";

    private readonly Queue<string> m_permissionQueue = [];

    /// <summary>The permissions that have been explained to the player already.</summary>
    private readonly HashSet<string> m_preRequestedPermissions = [];
    private List<string> m_requiredPermissions = [];
    private IAndroidPermissions? m_system;

    /// <summary>This platform's way to request permissions.</summary>
    public static IAndroidPermissions System { get; set; } = new AndroidPermissionsNullImpl();

    /// <summary>Raised when the explanation on the screen is over.</summary>
    public ZorthEvent Reset { get; } = new();

    /// <summary>Raised before a permission is requested, so that the game explains it; <see cref="Continue"/> then requests it.</summary>
    public ZorthEvent<AndroidPermissionEventArgs> PreRequestPermission { get; } = new();
    public ZorthEvent<AndroidPermissionDeniedEventArgs> PermissionDenied { get; } = new();
    public ZorthEvent AllPermissionsGranted { get; } = new();

    /// <summary>The permission that is being requested, or null.</summary>
    public string? CurrentPermission { get; private set; }

    private IAndroidPermissions Asker => m_system ?? throw new InvalidOperationException("AndroidPermissionsPlugin is not initialized.");

    protected override void OnCreate()
    {
        m_system = System;
        m_system.Initialize();
    }

    protected override void OnDestroy() => m_system?.Shutdown();

    public void Initialize(IEnumerable<string> requiredPermissions)
    {
        m_requiredPermissions = [.. requiredPermissions];
        Reset.Invoke();
        CheckNextPermission();
    }

    private void CheckNextPermission()
    {
        m_preRequestedPermissions.Clear();
        m_permissionQueue.Clear();
        foreach (var permission in m_requiredPermissions.Distinct().Where(permission => !Asker.CheckPermission(permission)))
            m_permissionQueue.Enqueue(permission);
        if (m_permissionQueue.TryDequeue(out var next))
        {
            CurrentPermission = next;
            RequestPermission(next);
            return;
        }
        CurrentPermission = null;
        AllPermissionsGranted.Invoke();
    }

    private void RequestPermission(string permission)
    {
        if (!m_preRequestedPermissions.Add(permission))
        {
            Asker.RequestPermission(permission, granted =>
            {
                if (granted)
                    PermissionGrantedCallback(permission);
                else
                    PermissionDeniedCallback(permission);
            });
        }
        else if (!ZorthPrefs.HasKey(AskedKey + permission) || Asker.ShouldShowRequestPermissionRationale(permission))
        {
            PreRequestPermission.Invoke(new AndroidPermissionEventArgs(permission));
        }
        else
        {
            // The system has asked before and won't again.
            PermissionDenied.Invoke(new AndroidPermissionDeniedEventArgs(permission, false));
        }
    }

    /// <summary>Requests the permission that has been explained.</summary>
    public void Continue()
    {
        if (CurrentPermission is { } permission)
            StartRoutine(After(() => RequestPermission(permission)));
    }

    /// <summary>Ends the explanation, and goes on a frame later.</summary>
    private IEnumerator After(Action next)
    {
        Reset.Invoke();
        yield return null;
        next();
    }

    public void PermissionGrantedCallback(string permission)
    {
        RememberAnswer(permission);
        if (permission == CurrentPermission)
            CheckNextPermission();
    }

    public void PermissionDeniedCallback(string permission)
    {
        RememberAnswer(permission);
        PermissionDenied.Invoke(new AndroidPermissionDeniedEventArgs(permission, Asker.ShouldShowRequestPermissionRationale(permission)));
    }

    private static void RememberAnswer(string permission)
    {
        ZorthPrefs.SetInt(AskedKey + permission, 1);
        ZorthPrefs.Save();
    }

    /// <summary>Checks after a pause whether the player has granted the permission in the system's settings.</summary>
    protected override void OnPause(bool paused)
    {
        if (!paused && CurrentPermission is { } permission && Asker.CheckPermission(permission))
            StartRoutine(After(CheckNextPermission));
    }
}
