uniform sampler2D dyes;

// What a grey becomes in a dye; row 0 leaves it alone.
vec4 dyed(vec4 grey, uint row) {
    if (row == 0u || grey.a == 0.0) return grey;
    return textureLod(dyes, (vec2(grey.r / grey.a * 255.0, row) + 0.5) / 256.0, 0.0) * grey.a;
}
