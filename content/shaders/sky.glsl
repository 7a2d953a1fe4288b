#include "storm"
uniform mat4 viewProjection;
uniform vec3 eye;
uniform mat4 world;
uniform sampler2D _MainTex;
BETWEEN vec2 uv;
// Behind the way stands how high the clouds hang.
BETWEEN vec4 way;

#ifdef VERTEX
layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec2 vertexTexCoord;

void main()
{
    uv = vertexTexCoord;
    vec4 at = world * vec4(vertexPosition, 1.0);
    // Whoever lies in the storm has its clouds overhead, and sees light under them where it is calm.
    float beyond = distance(eye.xz, storm.xy) - storm.z;
    way = vec4((at.xyz - eye) * 0.01, mix(5.0, max(1.0, 0.11 * beyond), stormAt(eye.xz, 5.0)));
    gl_Position = viewProjection * at;
    // Behind all else, however near the ring is.
    gl_Position.z = gl_Position.w * 0.99999;
}
#else
out vec4 colour;

void main()
{
    vec3 c = texture(_MainTex, uv).rgb;
    // Its clouds hang low and end where it ends: from afar one sees where it is calm.
    if (storm.w > 0.0)
        c = stormy(c, stormAt(eye.xz + way.xz * min(way.w / max(way.y, 0.001), 60.0 / length(way.xz)), 2.0 + 2.4 * way.w));
    colour = vec4(c, 1.0);
}
#endif
