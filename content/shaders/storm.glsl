// The storm round the calm circle of a free for all: its middle, its radius, and how strong it is; 0 where there is none.
uniform vec4 storm;

float stormAt(vec2 place, float soft)
{
    return storm.w * smoothstep(0.0, soft, distance(place, storm.xy) - storm.z);
}

// What stands in it loses light and colour.
vec3 stormy(vec3 c, float s)
{
    float grey = dot(c, vec3(0.30, 0.50, 0.20));
    return mix(c, mix(c, vec3(0.80, 0.98, 1.10) * grey, 0.55) * 0.46, s);
}
