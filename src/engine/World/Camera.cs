/*
 * Makes the camera a behaviour from which no class can derive.
 */
namespace Zorth.Engine;

public sealed class Camera : Behaviour;
