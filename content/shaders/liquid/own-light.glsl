// Lava is never dark, however deep it is.
#include common/liquid
out vec4 color;

void main() { color = vec4(0.9, 0.75, 0.5, 1); }
