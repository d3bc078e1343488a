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

// Soft blotches of about a third of a tile.
float blotch(vec2 at) {
    return .5 + .25 * sin(at.x * 17.0 + 2.0 * sin(at.y * 11.0)) + .25 * sin(at.y * 19.0 + 2.0 * sin(at.x * 13.0));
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
    float left = blotch(world) + .15 - _Disove * 1.2;
    c = mix(vec3(.85, .97, 1), c, smoothstep(.05, .14, left));
    color = vec4(c, 1) * color.a * smoothstep(0.0, .03, left);
}
