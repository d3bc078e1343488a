#include common/fan
out vec4 color;

// A flame's light keeps 82 % per tile. Its blue goes first: cream near, ember red far.
void main() {
    float light = min(1.6 * exp2(-0.29 * distanceFromSource()), 1.0) * remaining();
    color = vec4(shine * pow(vec3(light), vec3(1.2, 1.7, 2.4)), 1);
}
