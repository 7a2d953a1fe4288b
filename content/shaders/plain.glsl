// One colour for a whole mesh.
uniform mat4 viewProjection;
uniform mat4 world;
uniform vec4 _Color;

#ifdef VERTEX
layout(location = 0) in vec3 vertexPosition;

void main()
{
    gl_Position = viewProjection * world * vec4(vertexPosition, 1.0);
}
#else
out vec4 colour;

void main()
{
    colour = _Color;
}
#endif
