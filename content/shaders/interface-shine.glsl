// A slanting band of light, which crosses the picture while the offset goes from -1 to 1.
#include common/interface
uniform vec4 _ShinyColor;
uniform float _Offset;

void main() {
    color = painted();
    float band = 1.0 - smoothstep(0.0, 0.25, abs(corner.x + corner.y - 1.0 - _Offset));
    color.rgb = min(color.rgb + _ShinyColor.rgb * band * color.a, color.a);
}
