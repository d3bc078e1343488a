// Lava is never dark, however deep it is. The air in the troughs of its crest has no such light.
#include common/liquid
out vec4 color;

void main() { color = vec4(0.9, 0.75, 0.5, 1) * crest().x; }
