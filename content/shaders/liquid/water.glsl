#include common/liquid
uniform sampler2D ripples;
uniform float _Thickness;       // the share of the water's depth that is drawn here: two layers of half of it look like one
out vec4 color;

const vec3 SHALLOW = vec3(0.345, 0.863, 0.878), MIDDLE = vec3(0.184, 0.651, 0.839), DEEP = vec3(0.133, 0.408, 0.682);
const vec3 PALE = vec3(0.75, 0.96, 1.0), FOAM = vec3(0.949, 1.0, 0.973);

void main() {
    float down = min(depth / 4.0, 1.0);
    vec3 water = down < 0.4 ? mix(SHALLOW, MIDDLE, down / 0.4) : mix(MIDDLE, DEEP, (down - 0.4) / 0.6);

    float first = texture(ripples, world * vec2(0.11, -0.16) + vec2(time * 0.02, 0)).r;
    float second = texture(ripples, world * vec2(0.07, -0.21) - vec2(time * 0.015, time * 0.01)).r;
    float bands = smoothstep(0.62, 0.7, first * 0.55 + second * 0.5);
    water = mix(water, PALE, 0.2 * bands * (1.0 - 0.8 * down));

    vec2 top = crest();
    // It gives more colour than it hides: clear enough to show what lies behind, and still blue against a dark wall.
    float whole = mix(0.52, 0.62, down), hidden = 1.0 - pow(1.0 - whole, _Thickness);
    color = mix(vec4(water * 0.78 * hidden / whole, hidden), vec4(FOAM, 1), top.y) * top.x;
}
