#include common/land
uniform sampler2D picture;
out vec4 color;

void main() { color = fromAfar(texture(picture, uv)); }
