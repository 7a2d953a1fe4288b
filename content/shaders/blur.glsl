// One direction of a soft blur; a step of 0 only copies.
uniform mat4 viewProjection;
uniform sampler2D _MainTex;
uniform vec2 step;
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
    vec3 sum = texture(_MainTex, uv).rgb * 0.2;
    sum += (texture(_MainTex, uv + step * 0.6).rgb + texture(_MainTex, uv - step * 0.6).rgb) * 0.18;
    sum += (texture(_MainTex, uv + step * 1.6).rgb + texture(_MainTex, uv - step * 1.6).rgb) * 0.13;
    sum += (texture(_MainTex, uv + step * 2.8).rgb + texture(_MainTex, uv - step * 2.8).rgb) * 0.09;
    colour = vec4(sum, 1.0);
}
#endif
