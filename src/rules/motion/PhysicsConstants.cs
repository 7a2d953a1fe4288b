/*
 * Scales how strongly wave slope drives ships under throttle.
 */
namespace Zorth.Rules.Motion;

public struct PhysicsConstants()
{
    /// <summary>
    /// Needs new(); default would leave 0, so no slope effect.
    /// </summary>
    public float Gravity = 2.5f;
}
