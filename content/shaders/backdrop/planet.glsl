in vec2 uv, corner;
flat in vec4 tint;
uniform sampler2D picture;
uniform vec3 _Color;
uniform float _Intensity, _Offset, _Type, _Edge1, _Edge2;
out vec4 color;

const float FACE = 0.44;            // the moon's share of its picture; the rest is halo
const float ASHEN = 0.16;           // what is still seen of its dark side

float lit() {
    if (_Edge2 == 0.0) return 1.0;
    vec2 onFace = (corner - 0.5) / FACE;
    float middle = (_Edge1 + _Edge2) / 2.0;
    float outside = smoothstep(middle - 0.015, middle + 0.015, length(onFace - vec2(_Offset - 0.5, 0.0)));
    float face = mix(ASHEN, 1.0, abs(_Type - outside));
    return mix(face, 0.5, smoothstep(0.5, 0.52, length(onFace)));
}

void main() { color = texture(picture, uv) * vec4(_Color, 1.0) * tint * min(_Intensity * 1.25, 1.0) * lit(); }
