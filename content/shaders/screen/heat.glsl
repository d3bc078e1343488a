// A glow that breathes, and sparks that rise through it.
#include common/rim
uniform float time;

const float SPARKS = 9.0;   // cells in the height of the view; every other one has a spark

float spark(vec2 place) {
    float column = chance(vec2(floor(place.x), 0));
    place.y -= time * (1.2 + 1.4 * column);
    float own = chance(floor(place));
    vec2 middle = vec2(0.5 + 0.3 * sin(time * 2.0 + own * 40.0), 0.5);
    if (own < 0.5) return 0.0;
    return 1.0 - smoothstep(0.015, 0.05 * own, length((fract(place) - middle) * vec2(1, 0.55)));
}

void main() {
    float reach = outwards();
    vec4 glow = vec4(1, 0.36, 0.08, 0.8) * smoothstep(0.66, 1.15, reach) * (0.62 + 0.08 * sin(time * 3.0));
    vec4 sparks = vec4(1, 0.86, 0.42, 1) * spark(fromMiddle() * SPARKS) * smoothstep(0.55, 0.85, reach);
    color = (sparks + glow * (1.0 - sparks.a)) * tint.a;
}
