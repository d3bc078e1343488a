#include common/ground
#include common/doubled-tint
in vec2 world;
flat in vec4 tint;
flat in uvec4 look;     // body
out vec4 color;

void main() { color = tinted(bodyAt(world, look.x), tint); }
