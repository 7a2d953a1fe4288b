/*
 * Notes the colour of each graphic when created, replaces its alpha in every update, and puts the
 * noted colours back on enabling and disabling.
 */
using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Lets the graphics on and below its object pulse.</summary>
public sealed class UIFlash : Behaviour
{
    [Bound] public float FLASH_RATE = 0.7f;

    private readonly List<(Graphic Graphic, Colour OriginalColor)> m_graphicInfos = [];

    protected override void OnCreate()
    {
        foreach (var graphic in GetAllInChildren<Graphic>(true))
            m_graphicInfos.Add((graphic, graphic.Colour));
    }

    protected override void OnUpdate()
    {
        // The sine from -1 to 1 becomes an alpha from 0.2 to 1, so nothing vanishes fully; this
        // replaces the graphic's own alpha rather than scaling it.
        var alpha = (float)((Math.Sin(2 * Math.PI * FLASH_RATE * GameTime.Time) + 1.5) / 2.5);
        foreach (var (graphic, colour) in m_graphicInfos)
        {
            if (graphic.IsAlive())
                graphic.Colour = colour with { A = alpha };
        }
    }

    protected override void OnEnable() => Restore();

    protected override void OnDisable() => Restore();

    private void Restore()
    {
        foreach (var (graphic, colour) in m_graphicInfos)
        {
            if (graphic.IsAlive())
                graphic.Colour = colour;
        }
    }
}
