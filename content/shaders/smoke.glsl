// A band of smoke: soft at both sides, torn by noise that drifts along it.
uniform mat4 viewProjection;
uniform sampler2D _MainTex;
uniform sampler2D _DistortionTex;
uniform vec4 _MainTex_ST;
uniform vec4 _DistortionTex_ST;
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
    float bend = texture(_DistortionTex, uv * _DistortionTex_ST.xy + _DistortionTex_ST.zw).r - 0.5;
    float thick = texture(_MainTex, uv * _MainTex_ST.xy + _MainTex_ST.zw).r;
    float side = abs(uv.x * 2.0 - 1.0 + 0.7 * bend);
    colour = tint * clamp(1.5 * (1.0 - side) - 0.9 * (thick - 0.35), 0.0, 1.0);
}
#endif
