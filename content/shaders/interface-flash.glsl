// Pulses towards white, to draw the eye.
#include common/interface
uniform float time;

void main() {
    color = painted();
    color.rgb = mix(color.rgb, vec3(color.a), .25 + .25 * sin(time * 6.2832));
}
