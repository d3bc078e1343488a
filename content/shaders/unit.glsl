// A figure and what has befallen it; each amount runs from 0 to 1.
#include common/dye
in vec2 uv;
in vec2 world;
flat in vec4 tint;
flat in uvec4 look;
uniform sampler2D picture;
uniform float _Burn, _Freeze, _Petrify, _OverlayStrength, _Disove;
out vec4 color;

vec3 ramp(float shade, vec3 dark, vec3 middle, vec3 light) {
    return mix(mix(dark, middle, smoothstep(.1, .5, shade)), light, smoothstep(.5, .95, shade));
}

float chance(vec2 cell) { return fract(sin(dot(mod(cell, 64.0), vec2(12.9898, 78.233))) * 43758.5453); }

// Soft blotches of about a third of a tile.
float blotch(vec2 at) {
    vec2 cell = floor(at * 3.5), within = smoothstep(0.0, 1.0, fract(at * 3.5));
    return mix(mix(chance(cell), chance(cell + vec2(1, 0)), within.x),
        mix(chance(cell + vec2(0, 1)), chance(cell + 1.0), within.x), within.y);
}

void main() {
    color = dyed(texture(picture, uv), look.x) * tint;
    if (color.a == 0.0) return;
    vec3 c = color.rgb / color.a;
    float shade = dot(c, vec3(.3, .59, .11));
    c = mix(c, ramp(shade, vec3(.3, .07, .13), vec3(.9, .33, .15), vec3(1, .8, .35)), _Burn * .7);
    c = mix(c, ramp(shade, vec3(.14, .22, .47), vec3(.42, .72, .92), vec3(.92, .99, 1)), _Freeze * .8);
    c = mix(c, ramp(shade, vec3(.2, .18, .28), vec3(.48, .5, .6), vec3(.74, .76, .82)), _Petrify);
    c = mix(c, vec3(1, .93, .88), _OverlayStrength * .85);

    // What dissolves is eaten away behind a bright rim.
    float left = _Disove > 0.0 ? blotch(world) + .15 - _Disove * _Disove * 1.2 : 1.0;
    c = mix(vec3(.85, .97, 1), c, smoothstep(.05, .14, left));
    color = vec4(c, 1) * color.a * smoothstep(0.0, .03, left);
}
