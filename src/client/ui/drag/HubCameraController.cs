/*
 * Drag events turn horizontal pointer movement into an offset in degrees and a velocity, and each
 * frame's update subtracts that offset from the heading remembered for the ship. While a pointer
 * id is held, the offset stays where the drag left it. After the release it is damped towards
 * zero, starting with the drag's last velocity.
 */
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Turns the shown ship while the player drags, and lets it swing back afterwards.</summary>
public class HubCameraController : Behaviour, IBeginDrag, IDrag, IEndDrag
{
    private const float MinOffset = 0.01f;

    private Transform? m_shipRoot;
    private int? m_id;
    private float m_originalAngle;
    private float m_currentOffset;
    private float m_currentVelocity;
    private float m_previousX;

    /// <summary>The object that is turned. It swings back to the heading that it has when it is set here.</summary>
    public Transform? ShipRoot
    {
        get => m_shipRoot;
        set => (m_shipRoot, m_originalAngle, m_currentOffset) = (value, value?.LocalAngles.Y ?? 0, 0);
    }

    protected override void OnStart() => m_originalAngle = m_shipRoot?.LocalAngles.Y ?? 0;

    public void OnBeginDrag(PointerEvent e)
    {
        // The first pointer keeps the drag until its own end; a second finger changes nothing
        // meanwhile.
        if (m_id != null)
            return;
        (m_id, m_currentVelocity, m_previousX) = (e.Id, 0, e.Position.X);
    }

    public void OnDrag(PointerEvent e)
    {
        if (m_id != e.Id)
            return;
        // The full screen width is one turn: 480 of 1920 pixels give 90 degrees.
        var step = Maths.WrapAngleDeg((e.Position.X - m_previousX) / Device.ScreenWidth * 360);
        m_currentOffset += step;
        // A frame of zero length can't give a velocity, so the last one stays.
        if (GameTime.Delta > 0)
            m_currentVelocity = step / GameTime.Delta;
        m_previousX = e.Position.X;
    }

    public void OnEndDrag(PointerEvent e)
    {
        if (m_id == e.Id)
            m_id = null;
    }

    protected override void OnUpdate()
    {
        if (m_shipRoot == null || Math.Abs(m_currentOffset) <= MinOffset)
            return;
        if (m_id == null)
            m_currentOffset = SmoothDamp.StepAngle(m_currentOffset, 0, ref m_currentVelocity, 1, GameTime.Delta);
        m_shipRoot.LocalAngles = new(0, m_originalAngle - m_currentOffset, 0);
    }
}
