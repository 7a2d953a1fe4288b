// Colours are worked out for each corner; a pixel only mixes a dark and a light one by two reads of the ripples.
// SHORE adds surf along the land, WAKE what ships and shells leave on the water.
#include "storm"
uniform mat4 viewProjection;
uniform vec3 eye;
uniform vec3 sunDirection;
uniform vec3 sunColour;
uniform vec4 _WSFogColour;
uniform float _WSFogDensity;
uniform float time;
// How far the wind has moved both layers of ripples.
uniform vec4 _BumpOffset;
uniform float calm;
uniform vec4 foamArea;
uniform sampler2D ripples;
uniform sampler2D foam;
uniform sampler2D mirror;
uniform vec2 pixels;

BETWEEN vec3 dark;
BETWEEN vec3 light;
BETWEEN vec4 at;
BETWEEN vec3 look;
#ifdef WAKE
BETWEEN vec3 foamAt;
#endif

#ifdef VERTEX
layout(location = 0) in vec3 vertexPosition;
layout(location = 2) in vec3 vertexNormal;

void main()
{
    vec3 p = vertexPosition;
    // The normal's height is known, so its place carries the distance from land and, behind the point, the land's shadow.
    float d = floor(vertexNormal.y) / 32.0;
    float shadow = fract(vertexNormal.y) / 0.9;
    vec3 n = vec3(vertexNormal.x, sqrt(max(0.05, 1.0 - vertexNormal.x * vertexNormal.x - vertexNormal.z * vertexNormal.z)), vertexNormal.z);
    vec3 away = eye - p;
    float r = length(away);
    float flatness = clamp(dot(n, away / r), 0.0, 1.0);

    vec3 c = mix(vec3(0.02, 0.60, 0.84), vec3(0.01, 0.38, 0.72), clamp(1.6 * flatness - 0.15, 0.0, 1.0));
    c = mix(c, vec3(0.05, 0.80, 0.88), clamp(2.4 * p.y + 0.12, 0.0, 0.65));
    c *= 0.70 + 0.38 * dot(n, sunDirection);
    // Evening water isn't noon water.
    float warm = sunColour.r - sunColour.b - 0.22;
    c *= vec3(1.0 + 0.6 * max(warm, 0.0), 1.0 - 0.35 * abs(warm), 1.0 - 0.25 * abs(warm));
    dark = c * vec3(0.55, 0.80, 0.88);
    light = mix(c, vec3(0.36, 0.93, 0.97), 0.55);
    float grazing = 1.0 - flatness;
    light = mix(light, _WSFogColour.rgb, 0.75 * grazing * grazing * grazing * grazing);

    // A harbour is shallow everywhere.
    float deep = min(d, 2.0 + 60.0 * (1.0 - calm));
    float edge = deep / 2.7;
    float shallow = 0.9 / (1.0 + edge * edge * edge);
    dark = mix(dark, vec3(0.08, 0.70, 0.76), shallow);
    light = mix(light, vec3(0.38, 0.94, 0.90), shallow);
    float sand = 0.75 / (1.0 + 5.0 * d * d);
    dark = mix(dark, vec3(0.72, 0.84, 0.70), sand);
    light = mix(light, vec3(0.93, 0.93, 0.76), sand);
    dark *= mix(vec3(1.0), vec3(0.45, 0.62, 0.74), shadow);
    light *= mix(vec3(1.0), vec3(0.42, 0.60, 0.72), shadow);
    // The sun's road: the ripples make it glitter.
    float road = max(dot(normalize(vec3(2.0 * n.x, n.y, 2.0 * n.z)), normalize(away / r + sunDirection)), 0.0);
    light = mix(light, min(sunColour, vec3(1.0)), 0.85 * pow(road, 36.0) * (1.0 - shadow));

    float haze = 0.85 * (1.0 - exp(-min(_WSFogDensity, 0.0045) * r));
    dark = mix(dark, _WSFogColour.rgb, haze);
    light = mix(light, _WSFogColour.rgb, haze);

    float rough = storm.w > 0.0 ? stormAt(p.xz, 5.0) : 0.0;
    if (rough > 0.0)
    {
        dark = stormy(dark, rough);
        light = stormy(light, rough);
    }

    vec2 drift = vec2(0.013, 0.021) * time;
    at = vec4(p.xz * 0.16 + drift, p.zx * 0.043 - drift.yx * 0.45) + _BumpOffset;
    look = vec3((1.0 - 0.5 * calm + 0.7 * rough) / (1.0 + 0.02 * r), p.y - 0.105 + 0.035 * rough - 0.5 * calm - 0.0012 * r, d);
#ifdef WAKE
    foamAt = vec3(0.5 + (p.x - foamArea.x) * foamArea.z, 0.5 - (p.z - foamArea.y) * foamArea.z, 1.0 - 0.7 * rough);
#endif
    gl_Position = viewProjection * vec4(p, 1.0);
}
#else
out vec4 colour;

void main()
{
    vec4 a = texture(ripples, at.xy);
    vec4 b = texture(ripples, at.zw);
    vec3 c = mix(dark, light, 0.42 + (1.2 * (a.r - 0.5) + 1.3 * (b.r - 0.5) + (0.2 + 0.2 * calm) * (a.b - 0.15)) * look.x);
#ifdef MIRROR
    // What stands on the water hangs below it, torn by the ripples; the brightest colours would turn to mud on blue.
    vec2 shift = vec2(a.r + b.r - 1.0, 1.6 * (b.r - 0.5)) * 0.022;
    vec2 seen = gl_FragCoord.xy * pixels + shift;
    vec4 m = texture(mirror, vec2(seen.x, 1.0 - seen.y));
    c = mix(c, m.rgb / max(m.a, 0.01), 0.72 * m.a);
#endif
    float f = clamp(3.2 * (look.y + 0.34 * (b.a - 0.5)), 0.0, 0.5);
#ifdef SHORE
    float d = look.z;
    f += 1.05 * clamp(1.0 - 2.2 * (d + 0.9 * (b.a - 0.5)), 0.0, 1.0);
    // Surf rolls in lines.
    float line = 0.5 + 0.5 * sin(3.6 * d + 1.3 * time + 7.0 * b.a);
    f += 0.56 * clamp(1.15 - 0.42 * d, 0.0, 1.0) * line * line * line;
#endif
#ifdef WAKE
    vec3 mark = texture(foam, foamAt.xy).rgb;
    c = mix(c, vec3(0.02, 0.24, 0.50) * foamAt.z, 0.5 * mark.g);
    c = mix(c, vec3(0.36, 0.90, 0.93) * foamAt.z, 0.55 * mark.b);
    f += 1.25 * mark.r;
#endif
    float white = clamp(3.3 * (0.8 * a.g + 0.3 * b.g - 1.07 + f), 0.0, 1.0);
    colour = vec4(mix(c, vec3(0.97, 1.0, 1.0), white), 1.0);
}
#endif
