// What every shader of the interface begins with. Its main() starts from painted().
#vertex
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 vertexUv;
layout(location = 2) in vec4 vertexTint;
layout(location = 3) in uvec4 vertexLook;
uniform vec4 view;

out vec2 place;
out vec2 uv;
out vec4 tint;
flat out uvec4 look;    // x: a letter; y: greyed; z: the dye

void main() {
    place = position;
    uv = vertexUv;
    tint = vertexTint;
    look = vertexLook;
    gl_Position = vec4(position * view.xy + view.zw, 0, 1);
}

#fragment
#include common/dye
in vec2 place;
in vec2 uv;
in vec4 tint;
flat in uvec4 look;
uniform sampler2D picture;
uniform sampler2D letters;
out vec4 color;

// Light letters on dark ground look thinner than they are, so their soft edges count for more.
float letter() {
    float covered = textureLod(letters, uv, 0.0).r, lightness = tint.g / max(tint.a, .001);
    return covered + covered * (1.0 - covered) * .7 * lightness;
}

vec4 painted() {
    vec4 c = (look.x != 0u ? vec4(letter()) : dyed(texture(picture, uv), look.z)) * tint;
    return look.y != 0u ? vec4(vec3(dot(c.rgb, vec3(.3, .5, .2))), c.a) : c;
}
