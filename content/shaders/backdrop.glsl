// Copies a picture together with its depth.
uniform mat4 viewProjection;
uniform sampler2D _MainTex;
uniform sampler2D depths;
BETWEEN vec2 uv;

#ifdef VERTEX
layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec2 vertexTexCoord;

void main()
{
    uv = vertexTexCoord;
    gl_Position = viewProjection * vec4(vertexPosition, 1.0);
}
#else
out vec4 colour;

void main()
{
    colour = vec4(texture(_MainTex, uv).rgb, 1.0);
    gl_FragDepth = texture(depths, uv).r;
}
#endif
