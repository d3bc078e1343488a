// One round of a blur: the mean of four places around, each of which the filter mixes from four pixels.
in vec2 uv;
uniform sampler2D picture;
uniform vec2 reach;
out vec4 color;

void main() {
    vec2 other = vec2(reach.x, -reach.y);
    vec4 sum = texture(picture, uv + reach) + texture(picture, uv - reach) + texture(picture, uv + other) + texture(picture, uv - other);
    color = vec4(sum.rgb / 4.0, 1);
}
