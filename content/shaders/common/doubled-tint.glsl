// A mid grey leaves a colour as it is, so that a tint can brighten too.
vec4 tinted(vec4 color, vec4 tint) { return color * vec4(tint.rgb * (255.0 / 128.0), tint.a); }
