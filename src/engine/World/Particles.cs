namespace Zorth.Engine;

public sealed class Particles : Behaviour;
