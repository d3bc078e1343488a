// A round glow that fills its quad.
in vec2 corner;
flat in vec4 tint;
out vec4 color;

void main() {
    float near = max(1.0 - 2.0 * distance(corner, vec2(0.5)), 0.0);
    color = tint * near * near * 0.6;
}
