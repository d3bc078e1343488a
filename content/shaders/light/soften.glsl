// Nine taps, in a star of one and a half to two and a half texels.
in vec2 uv;
uniform sampler2D picture;
out vec4 color;

float around(vec2 way) {
    vec2 texel = 1.0 / vec2(textureSize(picture, 0)), across = vec2(-way.y, way.x) * texel, along = way * texel;
    return texture(picture, uv + along).r + texture(picture, uv - along).r + texture(picture, uv + across).r + texture(picture, uv - across).r;
}

void main() { color = vec4(0.2 * texture(picture, uv).r + 0.1 * (around(vec2(1.5, 0)) + around(vec2(1.77)))); }
