// The mask for the distortion of a view that is too hot.
#include common/rim

void main() {
    color = tint * smoothstep(0.55, 1.0, outwards());
}
