// A body repeats after four tiles and lies still in the world, so neighbours join without a seam.
uniform sampler2DArray bodies;

vec4 bodyAt(vec2 world, uint layer) { return texture(bodies, vec3(world * vec2(0.25, -0.25), layer)); }
