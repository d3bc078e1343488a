#include common/dye
in vec2 uv;
flat in vec4 tint;
flat in uvec4 look;
uniform sampler2D picture;
out vec4 color;

void main() { color = dyed(texture(picture, uv), look.x) * tint; }
