namespace Zorth.Battle;

public struct PhysicsConstants()
{
    public float Gravity = 2.5f;
}
