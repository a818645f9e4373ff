// The beginning of every shader in the scene. All colours are linear light: 1 is white paper in full sun.
precision highp float;
precision highp sampler2D;

layout(std140) uniform Frame {
    mat4 ViewProjection;
    vec4 Eye;                               // camera position; w: seconds since the start
    vec4 ViewRight, ViewUp, ViewForward;    // to the picture's right edge, top edge and centre, see FrameValues
    vec4 ToSun;                             // direction to the sun; w: sunlight that a shadow removes
    vec4 Sunlight;
    vec4 SkyLight, SideLight, GroundLight;  // ambient light from above, the sides and below
    vec4 ShadowReach, ShadowArea;
    vec4 PictureSize;                       // width and height of the rendered scene in pixels, then their inverses
};

#ifdef VERTEX
layout(location = 0) in vec3 MeshPosition;
layout(location = 1) in vec3 MeshNormal;
layout(location = 2) in vec4 MeshTangent;
layout(location = 3) in vec4 MeshTint;
layout(location = 4) in vec3 MeshUv;
layout(location = 5) in vec4 PlaceX;
layout(location = 6) in vec4 PlaceY;
layout(location = 7) in vec4 PlaceZ;
layout(location = 8) in vec4 PlaceTint;
#define HANDED out
#else
#define HANDED in
#endif

HANDED vec3 World;  // position of the surface in the world
HANDED vec3 Normal; // surface normal, not of unit length
HANDED vec4 Tint;
HANDED vec3 Uv;

float Clamp01(float x) { return clamp(x, 0.0, 1.0); }
float Square(float x) { return x * x; }
// Converts display colours to light, for textures that hold colours but are marked as data.
vec3 ToLight(vec3 shown) { return shown * (shown * (shown * 0.305306 + 0.682171) + 0.012523); }
float Brightness(vec3 light) { return dot(light, vec3(0.3, 0.6, 0.1)); }

#ifdef VERTEX
vec3 ToWorld(vec3 way) { return vec3(dot(PlaceX.xyz, way), dot(PlaceY.xyz, way), dot(PlaceZ.xyz, way)); }

void Place();

void Run() {
#ifdef SKY
    World = Eye.xyz + ViewForward.xyz + ViewRight.xyz * MeshPosition.x * 2.0 + ViewUp.xyz * MeshPosition.y * 2.0;
    gl_Position = vec4(MeshPosition.xy * 2.0, 1.0, 1.0);
#else
    World = ToWorld(MeshPosition) + vec3(PlaceX.w, PlaceY.w, PlaceZ.w);
    // Cross products keep the normals upright on stretched meshes.
    vec3 x = vec3(PlaceX.x, PlaceY.x, PlaceZ.x), y = vec3(PlaceX.y, PlaceY.y, PlaceZ.y),
         z = vec3(PlaceX.z, PlaceY.z, PlaceZ.z);
    Normal = cross(y, z) * MeshNormal.x + cross(z, x) * MeshNormal.y + cross(x, y) * MeshNormal.z;
    Tint = MeshTint * PlaceTint;
    Uv = MeshUv;
    Place();
#ifdef SHADOW_PICTURE
    vec2 fallen = World.xz + ShadowReach.xy * World.y;
    gl_Position = vec4((fallen - ShadowArea.xy) * ShadowArea.z * 2.0 - 1.0, World.y * -0.05, 1.0);
#else
    gl_Position = ViewProjection * vec4(World, 1.0);
#endif
#endif
}

#else
layout(location = 0) out vec4 Result;

// The shadow map lies on the plane y = 0. Each texel holds the height of the object that throws the shadow, the square
// of this height (the spread of the heights gives the softness), and the colour of the light that passes through the
// object.
#ifdef EIGHT_BITS
const float ShadowGrain = 0.02;
vec2 PackHeights(vec2 heights) { return vec2(heights.x + 2.0, heights.y) / vec2(6.0, 16.0); }
vec2 UnpackHeights(vec2 kept) { return kept * vec2(6.0, 16.0) - vec2(2.0, 0.0); }
vec2 PackGlow(vec2 glow) { return glow * 0.5 + 0.5; }
vec2 UnpackGlow(vec2 kept) { return kept * 2.0 - 1.0; }
#else
const float ShadowGrain = 0.002;
vec2 PackHeights(vec2 heights) { return heights; }
vec2 UnpackHeights(vec2 kept) { return kept; }
vec2 PackGlow(vec2 glow) { return glow; }
vec2 UnpackGlow(vec2 kept) { return kept; }
#endif

#ifdef SHADOW_PICTURE
vec3 LetThrough();

void Run() {
    vec3 glow = LetThrough();
    Result = vec4(PackHeights(vec2(World.y, World.y * World.y)), PackGlow(vec2(glow.r - glow.g, glow.b - glow.g)));
}
#else

uniform sampler2D ShadowPicture;

// The fraction of the sunlight that reaches a position, for red, green and blue.
vec3 SunAt(vec3 place) {
#ifdef SHADOWS
    vec2 fallen = place.xz + ShadowReach.xy * place.y;
    vec2 within = (fallen - ShadowArea.xy) * ShadowArea.z;
    vec4 thrown = texture(ShadowPicture, within);
    vec2 heights = UnpackHeights(thrown.xy), glow = UnpackGlow(thrown.zw);
    float above = max(heights.x - place.y - 0.04, 0.0);
    float spread = max(heights.y - heights.x * heights.x, ShadowGrain);
    float lit = spread / (spread + above * above);
    lit = Clamp01(lit * 1.15 - 0.15);
    float least = max(-min(glow.x, glow.y), 0.0);
    vec3 through = max(vec3(least + glow.x, least, least + glow.y), 0.0);
    // Fade out at the border of the map, or shadows there would continue without end.
    within = abs(within - 0.5);
    float known = Clamp01((0.5 - max(within.x, within.y)) * 40.0);
    return mix(vec3(1.0), through, (1.0 - lit) * known * ToSun.w);
#else
    return vec3(1.0);
#endif
}

vec3 Ambient(vec3 normal) {
    float up = normal.y;
    return SideLight.rgb + up * 0.5 * (SkyLight.rgb - GroundLight.rgb) +
           up * up * ((SkyLight.rgb + GroundLight.rgb) * 0.5 - SideLight.rgb);
}

uniform sampler2D SolidPicture;

// The colour of the solid objects that the camera sees at this position. If no copy of them is available, pale ambient
// light.
vec3 BehindPicture(vec3 place) {
#ifdef PICTURE_BEHIND
    vec4 seen = ViewProjection * vec4(place, 1.0);
    return texture(SolidPicture, clamp(seen.xy / seen.w * 0.5 + 0.5, 0.0, 1.0)).rgb;
#else
    return SkyLight.rgb + GroundLight.rgb;
#endif
}

vec4 Shade();

void Run() { Result = Shade(); }
#endif
#endif
