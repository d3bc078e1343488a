// Stones that repeat after eight by four tiles, multiplied by a piece of outline.
#include common/doubled-tint
in vec2 uv, world;
flat in vec4 tint;
uniform sampler2D picture, stones;
out vec4 color;

void main() { color = tinted(texture(stones, world * vec2(0.125, -0.25)) * texture(picture, uv), tint); }
