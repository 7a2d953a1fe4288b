uniform mat4 viewProjection;
uniform mat4 world;
uniform sampler2D _MainTex;
BETWEEN vec2 uv;

#ifdef VERTEX
layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec2 vertexTexCoord;

void main()
{
    uv = vertexTexCoord;
    gl_Position = viewProjection * world * vec4(vertexPosition, 1.0);
    // Behind all else, however near the ring is.
    gl_Position.z = gl_Position.w * 0.99999;
}
#else
out vec4 colour;

void main()
{
    colour = vec4(texture(_MainTex, uv).rgb, 1.0);
}
#endif
