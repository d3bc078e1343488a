// A round lens that shows what lies around its middle twice as large.
in vec2 corner, uv;
uniform sampler2D picture;
uniform vec4 _Pos;   // the middle, 0 to 1 from the lower left of the view
out vec4 color;

const float RADIUS = 0.1, POWER = 2.0;   // the radius in heights of the view

void main() {
    vec2 away = corner - vec2(_Pos.x, 1.0 - _Pos.y);
    float edge = length(away * vec2(abs(dFdy(corner.y) / dFdx(corner.x)), 1)) - RADIUS;
    vec2 uvPerCorner = vec2(dFdx(uv.x) / dFdx(corner.x), dFdy(uv.y) / dFdy(corner.y));
    vec3 seen = texture(picture, uv - away * uvPerCorner * (1.0 - 1.0 / POWER)).rgb;
    color = vec4(seen, 1) * clamp(-edge / fwidth(edge), 0.0, 1.0);
}
