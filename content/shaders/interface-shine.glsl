// A slanting band of light, which crosses the picture while the offset goes from -1 to 1.
#include common/interface
uniform vec4 _ShinyColor, area;   // the lower left and upper right corner
uniform float _Offset;

void main() {
    color = painted();
    vec2 corner = (place - area.xy) / (area.zw - area.xy);
    float band = 1.0 - smoothstep(0.0, 0.25, abs(corner.x + corner.y - 1.0 - _Offset));
    color.rgb = min(color.rgb + _ShinyColor.rgb * band * color.a, color.a);
}
