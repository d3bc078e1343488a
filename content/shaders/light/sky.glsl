#include common/fan
out vec4 color;

// Daylight keeps 71 % a tile.
void main() { color = vec4(exp2(-0.5 * distanceFromSource()) * remaining()); }
