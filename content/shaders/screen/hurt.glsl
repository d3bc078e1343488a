#include common/rim

void main() {
    color = vec4(0.80, 0.09, 0.10, 1) * smoothstep(0.62, 1.15, outwards()) * 0.75 * tint.a;
}
