using System.Collections;
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>Has the system ask the player for one required permission after the other. Before each question its listener explains what for.</summary>
public sealed class AndroidPermissionsPlugin : Behaviour
{
    private const string AskedKey = "PERMISSION_REQUESTED";

    private readonly Queue<string> m_permissionQueue = [];

    /// <summary>What they are for has been explained since the queue was made.</summary>
    private readonly HashSet<string> m_preRequestedPermissions = [];
    private List<string> m_requiredPermissions = [];
    private IAndroidPermissions? m_system;

    /// <summary>What asks the player on this platform.</summary>
    public static IAndroidPermissions System { get; set; } = new AndroidPermissionsNullImpl();

    /// <summary>The last explanation is over.</summary>
    public ZorthEvent Reset { get; } = new();

    /// <summary>The player should read what this one is for; <see cref="Continue"/> goes on.</summary>
    public ZorthEvent<AndroidPermissionEventArgs> PreRequestPermission { get; } = new();
    public ZorthEvent<AndroidPermissionDeniedEventArgs> PermissionDenied { get; } = new();
    public ZorthEvent AllPermissionsGranted { get; } = new();

    /// <summary>The one that the player is asked for now, or null.</summary>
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

    /// <summary>The player has read the explanation: now the system asks.</summary>
    public void Continue()
    {
        if (CurrentPermission is { } permission)
            StartRoutine(After(() => RequestPermission(permission)));
    }

    /// <summary>The explanation goes a frame before what comes next.</summary>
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

    /// <summary>The player may have granted it in the system's settings meanwhile.</summary>
    protected override void OnPause(bool paused)
    {
        if (!paused && CurrentPermission is { } permission && Asker.CheckPermission(permission))
            StartRoutine(After(CheckNextPermission));
    }
}
