// Colour times texture, for the user interface and flat effects.
uniform mat4 viewProjection;
uniform sampler2D _MainTex;
BETWEEN vec4 tint;
BETWEEN vec2 uv;

#ifdef VERTEX
layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec2 vertexTexCoord;
layout(location = 3) in vec4 vertexColor;

void main()
{
    tint = vertexColor;
    uv = vertexTexCoord;
    gl_Position = viewProjection * vec4(vertexPosition, 1.0);
}
#else
out vec4 colour;

void main()
{
    colour = texture(_MainTex, uv) * tint;
}
#endif
