// The one formula for all solid things: paint, baked shade (ao), baked sun (sh), a highlight and a rim of sky.
#include "storm"
uniform vec3 sunDirection;
uniform vec3 sunColour;
uniform vec3 lightBelow;
uniform vec3 lightAbove;
uniform vec3 lightFill;
uniform vec3 eye;
uniform vec4 _WSFogColour;
uniform float _WSFogDensity;

vec3 shine(vec3 paint, vec3 n, vec3 at, float ao, float sh, float gloss)
{
    vec3 v = normalize(eye - at);
    vec3 ambient = mix(lightBelow, lightAbove, n.y * 0.5 + 0.5);
    // Pale paint in blue shade looks like concrete: on land shade is warm.
    ambient = mix(vec3(1.16, 0.97, 0.90) * dot(ambient, vec3(0.3333)), ambient, mix(0.35, 1.0, gloss)) * (0.35 + 0.65 * ao);
    float lit = smoothstep(-0.12, 0.75, dot(n, sunDirection)) * sh;
    vec3 c = paint * (0.8 * ambient + 0.7 * sunColour * lit * (0.55 + 0.45 * ao));
    c += paint * lightFill * (1.0 - gloss) * (1.0 - lit);
    vec3 between = normalize(v + sunDirection);
    c += gloss * 0.45 * pow(max(dot(n, between), 0.0), 48.0) * sh;
    float rim = 1.0 - max(dot(n, v), 0.0);
    c += gloss * vec3(0.55, 0.80, 1.0) * rim * rim * rim * 0.28;
    c = min(c, vec3(1.6));
    c *= 1.24 - 0.3 * c;
    float far = distance(eye, at);
    c = mix(c, _WSFogColour.rgb, 0.55 * (1.0 - exp(-_WSFogDensity * max(far - 12.0, 0.0))));
    // Ships keep more of their colours: one must tell them apart.
    return storm.w > 0.0 ? stormy(c, stormAt(at.xz, 5.0) * (1.0 - 0.45 * gloss)) : c;
}
