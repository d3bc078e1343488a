// A line around what the mask holds, the same number of tiles wide at every zoom. It passes behind the cover.
in vec2 uv, world;
uniform sampler2D mask, cover;
uniform float covered;
uniform vec4 _Color;
out vec4 color;

const float WIDTH = 0.06;

void main() {
    vec2 reach = WIDTH * fwidth(uv) / fwidth(world);
    float near = 0.0;
    for (int step = 0; step < 8; step++) {
        float angle = float(step) * 0.785398;
        near = max(near, texture(mask, uv + vec2(cos(angle), sin(angle)) * reach).a);
    }
    color = vec4(_Color.rgb, 1) * _Color.a * smoothstep(0.4, 0.8, near) * (1.0 - smoothstep(0.4, 0.8, texture(mask, uv).a));
    color *= 1.0 - covered * texture(cover, uv).a;
}
