// A mid grey leaves a colour as it is. Below that a tint multiplies. Above, it adds in step with the picture's green,
// which is near its brightness: the shades of grass have hardly any red that could be multiplied into straw.
vec4 tinted(vec4 color, vec4 tint) {
    vec3 doubled = tint.rgb * (255.0 / 128.0);
    return vec4(color.rgb * min(doubled, 1.0) + color.g * max(doubled - 1.0, 0.0), color.a * tint.a);
}
