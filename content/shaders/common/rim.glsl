// For quads that cover the view and draw along its edges.
in vec2 corner;
flat in vec4 tint;
out vec4 color;

// The pixel's place from the middle of the view, in heights of the view; y points up.
vec2 fromMiddle() { return (corner - 0.5) * vec2(abs(dFdy(corner.y) / dFdx(corner.x)), -1); }

// 0 in the middle of the view, 1 in the middle of its edges, a little more in the corners.
float outwards() {
    vec2 away = abs(corner * 2.0 - 1.0);
    away *= away;
    return sqrt(sqrt(dot(away, away)));
}

float chance(vec2 cell) { return fract(sin(dot(cell, vec2(127.1, 311.7))) * 43758.5453); }
