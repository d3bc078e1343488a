// A mirror hangs a step behind whoever passes it: he shows in it a little to the side, and pale.
in vec2 world;
uniform sampler2D reflected;
uniform vec4 reflectedArea;     // its upper left corner and its size
out vec4 color;

const vec2 SHIFT = vec2(0.55, 0.12);
const vec3 SILVER = vec3(0.72, 0.8, 0.92);

void main() {
    vec4 seen = texture(reflected, (world - SHIFT - reflectedArea.xy) / reflectedArea.zw);
    color = vec4(mix(seen.rgb, SILVER * seen.a, 0.25), seen.a) * 0.72;
}
