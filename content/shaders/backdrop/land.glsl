#include common/land
in vec2 uv, world;
uniform sampler2D picture;
out vec4 color;

void main() { color = fromAfar(texture(picture, uv), world); }
