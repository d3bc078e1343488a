#include common/doubled-tint
in vec2 uv;
flat in vec4 tint;
uniform sampler2D picture;
out vec4 color;

void main() { color = tinted(texture(picture, uv), tint); }
