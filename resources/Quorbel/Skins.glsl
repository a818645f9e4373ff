// Paints the creature's skin pattern, with the same mapping as SkinPatterns::Sample. Returns how much the pattern
// covers the jelly.
float PaintSkin(inout vec3 color, inout vec3 glow) {
#if _SkinMode == 0
    return 0.0;
#else
#if _SkinMode == 1
    // Projected from above: the top of the body is the texture's origin, and circles around it stay circles.
    vec3 way = normalize(Uv - vec3(0.0, 0.25, 0.0));
    vec2 place = Uv.xz / max(length(Uv.xz), 0.0001) * acos(clamp(way.y, -1.0, 1.0)) * 0.63662 * _SkinScale;
#elif _SkinMode == 2
    vec2 place = vec2(Uv.y / 0.9 * _SkinScale, 0.5);
#else
    vec2 place = vec2((atan(Uv.z, Uv.x) * 0.1591549 + 0.5) * roundEven(_SkinScale), Uv.y / 0.9);
#endif
    vec4 worn = textureLod(_SkinTex, place + _SkinScroll.xy * Eye.w, 1.0);
    float cover = Clamp01(worn.a * _SkinStrength);
    color = mix(color, worn.rgb, cover);
    glow = glow * (1.0 - cover) + worn.rgb * worn.a * _SkinGlow * 0.5;
    return cover;
#endif
}
