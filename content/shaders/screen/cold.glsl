// Facets of ice that grow inwards, with a pale haze before them.
#include common/rim

const float FACETS = 15.0;   // in the height of the view

void main() {
    vec2 place = fromMiddle() * FACETS;
    float reach = outwards() - 0.25 * (1.0 - tint.a);
    if (reach < 0.68) discard;

    float nearest = 9.0, second = 9.0, facet = 0.0;
    for (int i = 0; i < 9; i++) {
        vec2 cell = floor(place) + vec2(i % 3 - 1, i / 3 - 1);
        float own = chance(cell);
        float away = distance(place, cell + vec2(own, fract(own * 57.0)));
        second = min(second, max(away, nearest));
        if (away < nearest) { nearest = away; facet = own; }
    }

    float seam = 1.0 - smoothstep(0.02, 0.07, second - nearest);
    float ice = smoothstep(0.0, 0.14, reach - 0.84 - 0.12 * facet);
    vec4 haze = vec4(0.62, 0.82, 1, 1) * smoothstep(0.68, 1.1, reach) * 0.5;
    vec4 crystal = mix(vec4(mix(vec3(0.60, 0.82, 0.98), vec3(0.88, 0.96, 1), facet), 1) * 0.72, vec4(0.95), seam) * ice;
    color = (crystal + haze * (1.0 - crystal.a)) * tint.a;
}
