#include common/fan
out vec4 color;

// What daylight keeps per tile: in the ground, where its rays are short, and in open air or water, where they are long.
const float IN_GROUND = 0.7, IN_AIR = 0.85, SHORT = 5.0, LONG = 10.0;

void main() {
    // A long ray counts as open air only beside another long one: alone, it is a shaft.
    float room = lengthHere(min(straight, max(slanted, slanted.wxyz)), min(slanted, max(straight, straight.yzwx)));
    float kept = mix(IN_GROUND, IN_AIR, smoothstep(SHORT, LONG, room));
    color = vec4(shine.r * pow(kept, distanceFromSource()) * remaining());
}
