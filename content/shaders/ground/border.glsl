// The body, cut by the outline of all the ground and by that of its own material; the rim only where something is left.
#include common/ground
#include common/doubled-tint
in vec2 world, corner;
flat in vec4 tint;
flat in uvec4 look;     // body, outer cut, rim, inner cut
uniform sampler2DArray cuts, rims;
out vec4 color;

void main() {
    vec4 ground = tinted(bodyAt(world, look.x), tint) * texture(cuts, vec3(corner, look.y)) * texture(cuts, vec3(corner, look.w));
    vec4 rim = texture(rims, vec3(corner, look.z));
    color = vec4(rim.rgb * ground.a + ground.rgb * (1.0 - rim.a), ground.a);
}
