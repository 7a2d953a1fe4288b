// Ships, weapons, islands, buildings. The corner's alpha tells its shade and whether it takes the team's colour.
// PIXEL works the light out for each pixel, else for each corner. SUN reads baked sunlight from the texture coordinate.
// GRAIN shows layers of rock, tufts of grass and flowers, for land near by; "relief" is how strongly.
// HOLE lets one see through to what lies behind the thing.
#include "light"
uniform mat4 viewProjection;
uniform mat4 world;
uniform vec4 _Team;
uniform vec4 _Tint;
BETWEEN vec3 c;
#ifdef HOLE
// Middle and 1 / radius in pixels, and how deep the hole is.
uniform vec4 hole;
uniform vec4 farHole;
// How much of the near land is gone, and how deep.
uniform vec4 withoutLand;
#endif
#ifdef MIRROR
// In the water's mirror image things fade with their height.
BETWEEN float high;
#endif
#ifdef GRAIN
uniform sampler2D grain;
uniform float relief;
BETWEEN vec3 wall;
BETWEEN vec3 ground;
#endif
#ifdef PIXEL
BETWEEN vec3 normal;
BETWEEN vec3 place;
BETWEEN float shade;
#endif

#ifdef VERTEX
layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec2 vertexTexCoord;
layout(location = 2) in vec3 vertexNormal;
layout(location = 3) in vec4 vertexColor;

void main()
{
    vec4 at = world * vec4(vertexPosition, 1.0);
    vec3 n = normalize(mat3(world) * vertexNormal);
    float a = vertexColor.a * 255.0;
    bool team = a > 127.5;
    float ao = clamp((team ? a - 129.0 : a) / 126.0, 0.0, 1.0);
    vec3 paint = team ? _Team.rgb : vertexColor.rgb;
    paint = mix(paint, _Tint.rgb, _Tint.a);
#ifdef SUN
    float sh = vertexTexCoord.x;
    float gloss = 0.0;
    // Walls are dark and wet near the water.
    paint *= mix(vec3(1.0), vec3(0.80, 0.70, 0.69), (1.0 - smoothstep(0.0, 1.5, at.y)) * clamp(1.0 - 2.0 * n.y, 0.0, 1.0));
#else
    float sh = 1.0;
    float gloss = 1.0;
#endif
#ifdef PIXEL
    c = paint;
    normal = n;
    place = at.xyz;
    shade = ao;
#else
    c = shine(paint, n, at.xyz, ao, sh, gloss);
#endif
#ifdef GRAIN
    wall = vec3(vec2(0.8 * at.x + 0.6 * at.z, at.y) * 0.36, relief * 0.56 * clamp(1.8 - distance(eye, at.xyz) / 26.0, 0.0, 1.0));
    ground = vec3(at.xz * 0.3, smoothstep(0.5, 0.8, n.y));
#endif
#ifdef MIRROR
    high = at.y;
#endif
    gl_Position = viewProjection * at;
}
#else
out vec4 colour;

void main()
{
#ifdef HOLE
    float grid = fract(52.98 * fract(dot(floor(gl_FragCoord.xy), vec2(0.0671, 0.00584))));
    if (gl_FragCoord.z < hole.w && grid < 3.0 * (1.0 - distance(gl_FragCoord.xy, hole.xy) * hole.z))
        discard;
#ifdef GRAIN
    // Only land: the player's own ship often stands before the one that is aimed at.
    if (gl_FragCoord.z < farHole.w && grid < 3.0 * (1.0 - distance(gl_FragCoord.xy, farHole.xy) * farHole.z)
        || gl_FragCoord.z < withoutLand.y && grid < withoutLand.x)
        discard;
#endif
#endif
    vec3 lit = c;
#ifdef PIXEL
    lit = shine(c, normalize(normal), place, shade, 1.0, 1.0);
#endif
#ifdef GRAIN
    if (ground.z > 0.5)
    {
        vec4 mark = texture(grain, ground.xy);
        lit *= 1.0 + wall.z * (mark.g - 0.5) * vec3(1.5, 1.1, 1.0);
        // Only grass has flowers: sand isn't green enough, and leaves aren't yellow enough.
        lit = mix(lit, mix(vec3(1.0, 0.86, 0.30), vec3(1.0, 0.95, 0.98), mark.a), min(1.0, 2.0 * wall.z) * mark.b * step(lit.b * 1.7, lit.g) * step(lit.g * 0.5, lit.r));
    }
    else
        // Dark layers are redder.
        lit *= 1.0 + wall.z * (texture(grain, wall.xy).r - 0.5) * vec3(1.1, 1.5, 1.9);
#endif
#ifdef MIRROR
    if (high < 0.0)
        discard;
#ifdef SUN
    float left = exp(-0.5 * high);
#else
    float left = exp(-1.5 * high);
#endif
    colour = vec4(lit * left, left);
#else
    colour = vec4(lit, 1.0);
#endif
}
#endif
