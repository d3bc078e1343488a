#include common/fan
out vec4 color;

// Daylight keeps 65 % a tile.
void main() { color = vec4(exp2(-0.62 * distanceFromSource()) * remaining()); }
