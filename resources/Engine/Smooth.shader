// Smooths the edges in a finished picture, for scenes drawn with one sample per pixel. Alpha holds the brightness.
Shader Engine/Smooth
Queue Screen
Texture Source Black

Fragment
float BrightnessAt(int x, int y) { return texelFetch(Source, ivec2(x, y), 0).a; }

vec4 Shade() {
    ivec2 size = textureSize(Source, 0), at = ivec2(gl_FragCoord.xy), low = max(at - 1, 0), high = min(at + 1, size - 1);
    float middle = BrightnessAt(at.x, at.y);
    float left = BrightnessAt(low.x, at.y), right = BrightnessAt(high.x, at.y);
    float below = BrightnessAt(at.x, low.y), above = BrightnessAt(at.x, high.y);
    // Brightness at the corners of the pixel: bottom left, bottom right, top left, top right.
    vec4 corners = vec4(BrightnessAt(low.x, low.y), BrightnessAt(high.x, low.y), BrightnessAt(low.x, high.y),
                        BrightnessAt(high.x, high.y));
    corners = (corners + vec4(left, right, left, right) + vec4(below, below, above, above) + middle) * 0.25;

    vec2 way = vec2(corners.z + corners.w - corners.x - corners.y, corners.x + corners.z - corners.y - corners.w);
    float least = min(abs(way.x), abs(way.y)) + max(dot(corners, vec4(0.03125)), 0.0078125);
    way = clamp(way / least, -8.0, 8.0) / vec2(size);
    vec4 close = (texture(Source, Uv - way / 6.0) + texture(Source, Uv + way / 6.0)) * 0.5;
    vec4 wide = close * 0.5 + (texture(Source, Uv - way * 0.5) + texture(Source, Uv + way * 0.5)) * 0.25;
    // If the wide blur reaches past the end of the edge, use the close one.
    float darkest = min(middle, min(min(corners.x, corners.y), min(corners.z, corners.w)));
    float brightest = max(middle, max(max(corners.x, corners.y), max(corners.z, corners.w)));
    return vec4((wide.a < darkest || wide.a > brightest ? close : wide).rgb, 1.0);
}
