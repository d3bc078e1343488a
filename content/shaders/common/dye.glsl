uniform sampler2D dyes;

// What a grey becomes in a dye; row 0 leaves it alone, and what is coloured already, such as a ribbon in the hair, stays.
vec4 dyed(vec4 grey, uint row) {
    if (row == 0u || grey.a == 0.0) return grey;
    float coloured = (max(grey.r, max(grey.g, grey.b)) - min(grey.r, min(grey.g, grey.b))) / grey.a;
    vec4 dye = textureLod(dyes, (vec2(grey.r / grey.a * 255.0, row) + 0.5) / 256.0, 0.0) * grey.a;
    return mix(dye, grey, min(coloured * 6.0, 1.0));
}
