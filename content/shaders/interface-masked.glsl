// Inside a mask that is an oval or a picture.
#include common/interface
uniform vec4 maskArea;      // its upper left corner, and the way to the lower right one
uniform vec4 maskPart;
uniform sampler2D mask;
uniform bool maskIsRound;

void main() {
    vec2 share = (place - maskArea.xy) / maskArea.zw;
    vec2 away = abs(share * 2.0 - 1.0);
    float far = maskIsRound ? length(away) : max(away.x, away.y);
    float inside = clamp((1.0 - far) / fwidth(far) + .5, 0.0, 1.0);
    color = painted() * inside * texture(mask, maskPart.xy + maskPart.zw * clamp(share, 0.0, 1.0)).a;
}
