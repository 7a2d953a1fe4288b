/*
 * Waits, while enabled, for its camera to finish a picture, then captures it blurred, switches the
 * listed cameras off, shows the result and disables itself. StopBlurring or destruction undoes
 * this through Release. The captured texture belongs to this component and also marks whether
 * there is anything to undo.
 */
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Takes one blurred picture of what its camera sees and shows it as a backdrop; other cameras are switched off meanwhile.</summary>
public sealed class GaussianBlur : Behaviour
{
    [Bound] private List<Camera> m_camerasToDisable = [];
    [Bound] private Picture? m_blurredImage;
    [Bound] private int m_downsize = 1;
    /// <summary>
    /// Matches m_camerasToDisable index by index, so that list must keep its order between Take and
    /// Release.
    /// </summary>
    private readonly List<bool> m_oldCameraStatus = [];
    private Texture? m_blurred;

    /// <summary>The control that shows the blurred picture.</summary>
    public Picture? BlurredImage
    {
        get => m_blurredImage;
        set => m_blurredImage = value;
    }

    /// <summary>Blurs and shows the next picture that the camera draws.</summary>
    public void StartBlurring() => Enabled = true;

    protected override void OnEnable()
    {
        if (Object.Get<Camera>() is not { } camera)
            return;
        void Soften() => Take(camera);
        camera.Rendered += Soften;
        AtEnd(() => camera.Rendered -= Soften);
    }

    private void Take(Camera camera)
    {
        // An earlier capture must be undone first. Otherwise the cameras it switched off would be
        // recorded below as having been off before, and would stay off for good.
        Release();
        m_blurred = Blur.Capture(camera, m_downsize);
        m_oldCameraStatus.Clear();
        foreach (var other in m_camerasToDisable)
        {
            m_oldCameraStatus.Add(other.Enabled);
            other.Enabled = false;
        }
        if (m_blurredImage != null)
        {
            m_blurredImage.Texture = m_blurred;
            m_blurredImage.Enabled = true;
        }
        // One capture for each call of StartBlurring.
        Enabled = false;
    }

    public void StopBlurring()
    {
        if (m_blurred != null)
            Release();
    }

    private void Release()
    {
        if (m_blurred == null)
            return;
        if (m_blurredImage.IsAlive())
        {
            // The control lets go of the texture before it is disposed of below.
            m_blurredImage.Enabled = false;
            m_blurredImage.Texture = null;
        }
        for (var i = 0; i < m_oldCameraStatus.Count; i++)
        {
            // A camera may have been destroyed since the capture; its index is skipped.
            if (m_camerasToDisable[i].IsAlive())
                m_camerasToDisable[i].Enabled = m_oldCameraStatus[i];
        }
        m_oldCameraStatus.Clear();
        m_blurred.Dispose();
        m_blurred = null;
    }

    protected override void OnDestroy() => Release();
}
