/*
 * Holds the GLSL of the built-in shaders as strings and joins it with render states and default
 * values into the list that StandardShaders() returns. Vertex() places a corner and fills the
 * variables marked as passed; Fragment() reads them and returns the pixel's colour. A shared block
 * declares these variables for both functions, so the three strings of a shader have to change
 * together. Helpers such as Light, Fog and Ambient come from ShaderLibrary(). Visible colours
 * leave the fragments multiplied with their alpha, so that a pixel with alpha 0 can still add
 * light.
 */
#include "engine/picture/StandardShaders.h"

namespace engine {

namespace {

// The world position is passed on because shadow, rim light and fog are worked out for each pixel,
// not for each corner.
constexpr const char* kLitShared = R"(
passed vec3 worldPosition;
passed vec3 worldNormal;
passed vec2 pictureUv;
passed vec4 tone;
)";

// The corner's own colour and _BaseColor are multiplied here once, so the fragment has a single
// tone to apply to the picture.
constexpr const char* kLitVertex = R"(
void Vertex() {
  worldPosition = ToWorld(position);
  worldNormal = DirectionToWorld(normal);
  pictureUv = uv;
  tone = color * _BaseColor;
  gl_Position = _ViewProjection * vec4(worldPosition, 1.0);
}
)";

// The order matters: light is multiplied and emission added in linear values, then ToScreen brings
// the sum back. _Flash comes after that, so with an alpha of 1 exactly its colour shows, whatever
// the light. Fog still covers the flash, and alpha is multiplied in last so that the fog's colour
// is weakened along with the rest.
constexpr const char* kLitFragment = R"(
vec4 Fragment() {
  vec4 surface = texture(_MainTex, pictureUv);
  float alpha = surface.a * tone.a;
  vec3 albedo = ToLinear(surface.rgb * tone.rgb);
  vec3 light = Light(worldPosition, normalize(worldNormal));
  vec3 shown = ToScreen(albedo * light + ToLinear(_Emission.rgb) * _Emission.a);
  shown = mix(shown, _Flash.rgb, _Flash.a);
  return vec4(Fog(shown, worldPosition) * alpha, alpha);
}
)";

// Unlit, UnlitClear, Glow and Sprite all use this block, so a change here has to suit the vertex
// and fragment functions of each.
constexpr const char* kUnlitShared = R"(
passed vec3 worldPosition;
passed vec2 pictureUv;
passed vec4 tone;
)";

constexpr const char* kUnlitVertex = R"(
void Vertex() {
  worldPosition = ToWorld(position);
  pictureUv = uv;
  tone = color * _BaseColor;
  gl_Position = _ViewProjection * vec4(worldPosition, 1.0);
}
)";

// There is no ToLinear or ToScreen here: outside of the fog the product of picture and tone
// reaches the screen without the bend that ToScreen gives bright colours.
constexpr const char* kUnlitFragment = R"(
vec4 Fragment() {
  vec4 surface = texture(_MainTex, pictureUv);
  float alpha = surface.a * tone.a;
  return vec4(Fog(surface.rgb * tone.rgb, worldPosition) * alpha, alpha);
}
)";

// An alpha of 0 means that nothing behind is covered. Fog only weakens the glow: mixing in the
// fog's colour, as Fog() does, would add that colour to a background that already has it. At a
// FogAmount of 1 nothing is added.
constexpr const char* kGlowFragment = R"(
vec4 Fragment() {
  vec4 surface = texture(_MainTex, pictureUv);
  return vec4(surface.rgb * tone.rgb * (surface.a * tone.a * (1.0 - FogAmount(worldPosition))), 0.0);
}
)";

// toFront is the same at all corners of a flat square, so it is passed flat. outward differs from
// corner to corner and is mixed in between; together they give the fragment a ball's normal: at
// radius 0 it is toFront alone, at radius 1 outward alone.
constexpr const char* kSpotShared = R"(
passed vec3 worldPosition;
passed vec2 place;    // from the middle, 1 at the rim
passed vec3 outward;  // the same in the world
flat passed vec3 toFront;
)";

// A square from -0.5 to 0.5 gives a place from -1 to 1, so the circle of radius 1 touches its
// sides. The axes are normalized to keep the object's scale out of the ball's normal. The order in
// cross(y, x) decides the front: with x = (1, 0, 0) and y = (0, 1, 0) it is (0, 0, -1).
constexpr const char* kSpotVertex = R"(
void Vertex() {
  worldPosition = ToWorld(position);
  place = position.xy * 2.0;
  vec3 x = DirectionToWorld(vec3(1.0, 0.0, 0.0)), y = DirectionToWorld(vec3(0.0, 1.0, 0.0));
  outward = normalize(x) * place.x + normalize(y) * place.y;
  toFront = normalize(cross(y, x));
  gl_Position = _ViewProjection * vec4(worldPosition, 1.0);
}
)";

// _Spot is the radius of the hole, the width of the soft edge, how much it glows instead of covering what is behind,
// and how much it is shaded like a ball.
constexpr const char* kSpotFragment = R"(
vec4 Fragment() {
  float radius = length(place);
  float soft = max(_Spot.y, fwidth(radius));
  float alpha = _BaseColor.a * (1.0 - smoothstep(1.0 - soft, 1.0, radius));
  if (_Spot.x > 0.0) alpha *= smoothstep(_Spot.x, _Spot.x + soft, radius);
  vec3 shown = _BaseColor.rgb;
  if (_Spot.w > 0.0) {
    vec3 normal = outward + toFront * sqrt(max(1.0 - radius * radius, 0.0));
    float sun = clamp(dot(normal, _LightDirection.xyz) * 0.6 + 0.4, 0.0, 1.0);
    vec3 light = _LightColor.rgb * sun + Ambient(normalize(normal));
    shown = mix(shown, ToScreen(ToLinear(shown) * light), _Spot.w);
  }
  float fog = FogAmount(worldPosition);
  vec3 covering = mix(shown, _FogColor.rgb, fog), glowing = shown * (1.0 - fog);
  return vec4(mix(covering, glowing, _Spot.z), 1.0 - _Spot.z) * alpha;
}
)";

// across runs from -1 at one edge to 1 at the other, and the fragment takes its absolute value to
// treat both edges alike. As each end brings its own position, edge and colour, a piece can taper
// and change its colour along its length.
constexpr const char* kRibbonShared = R"(
passed vec3 worldPosition;
passed vec4 tone;
passed float across;
)";

// In place of a matrix the rows hold both ends, and for each end the way from the middle to its edge.
constexpr const char* kRibbonVertex = R"(
void Vertex() {
  bool ends = position.x > 0.0;
  across = position.y * 2.0;
  vec3 edge = ends ? vec3(worldX.w, worldY.w, worldZ.w) : worldZ.xyz;
  worldPosition = (ends ? worldY.xyz : worldX.xyz) + edge * across;
  tone = ends ? _EndColor : _BaseColor;
  gl_Position = _ViewProjection * vec4(worldPosition, 1.0);
}
)";

// _Ribbon is the width of the soft edge, how much it glows, and how much of its middle is white.
constexpr const char* kRibbonFragment = R"(
vec4 Fragment() {
  float soft = max(_Ribbon.x, fwidth(across));
  float alpha = tone.a * (1.0 - smoothstep(1.0 - soft, 1.0, abs(across)));
  float fog = FogAmount(worldPosition);
  vec3 shown = tone.rgb;
  if (_Ribbon.z > 0.0) shown = mix(vec3(1.0), shown, smoothstep(_Ribbon.z * 0.6, _Ribbon.z, abs(across)));
  shown = mix(mix(shown, _FogColor.rgb, fog), shown * (1.0 - fog), _Ribbon.y);
  return vec4(shown, 1.0 - _Ribbon.y) * alpha;
}
)";

// _Region holds the corner and the size of the part to show: with (0.5, 0, 0.5, 1) a uv of (0, 0)
// becomes (0.5, 0) and (1, 1) stays, which is the right half. The mesh's own colours are not used
// here.
constexpr const char* kSpriteVertex = R"(
void Vertex() {
  worldPosition = ToWorld(position);
  pictureUv = _Region.xy + uv * _Region.zw;
  tone = _BaseColor;
  gl_Position = _ViewProjection * vec4(worldPosition, 1.0);
}
)";

// The picture's colours are already multiplied with alpha, so the tone is too before both are
// multiplied. The fog's colour is scaled by shown.a for the same reason: otherwise the clear parts
// of a sprite would show as a foggy rectangle.
constexpr const char* kSpriteFragment = R"(
vec4 Fragment() {
  vec4 shown = texture(_MainTex, pictureUv) * vec4(tone.rgb * tone.a, tone.a);
  return vec4(mix(shown.rgb, _FogColor.rgb * shown.a, FogAmount(worldPosition)), shown.a);
}
)";

// Only depth matters here, so nothing is passed on. The fragment never discards a pixel, so clear
// parts of a picture cast a shadow like the rest of the mesh.
constexpr const char* kShadowVertex = R"(
void Vertex() { gl_Position = _ViewProjection * vec4(ToWorld(position), 1.0); }
)";

// With z equal to w the depth is 1, the farthest there is. The ray leads to a point on the far
// plane and is left at its full length: such points can be mixed evenly between corners, while
// normalized ones would bend the directions. The fragment normalizes it.
constexpr const char* kSkyVertex = R"(
void Vertex() {
  vec2 at = ScreenUv() * 2.0 - 1.0;
  gl_Position = vec4(at, 1.0, 1.0);
  vec4 far = _InverseViewProjection * vec4(at, 1.0, 1.0);
  ray = far.xyz / far.w - _CameraPosition.xyz;
}
)";

// A grain below what the eye sees keeps the wide gradient free of bands.
constexpr const char* kSkyFragment = R"(
vec4 Fragment() {
  float grain = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) - 0.5;
  return vec4(Sky(normalize(ray)) + grain / 255.0, 1.0);
}
)";

// The look travels in the vertices and not in uniforms, so pieces with different looks can share a
// draw. kind is flat because its whole part and its fraction mean different things, which mixing
// could upset. dodge brightens by division: 0.5 at full alpha turns 0.3 into 0.6, and the result
// is cut off at the pixel's alpha.
constexpr const char* kInterfaceShared = R"(
passed vec4 tone;
passed vec3 pictureUv;  // z is the amount of grey
passed vec4 tint;
passed vec4 dodge;
flat passed float kind;
)";

// The colour is multiplied with alpha here, so the fragment can scale all four numbers at once. As
// an example of kind, 129.25 is a letter whose edge lies at 128 / 255, about 0.5, softened by a
// further 0.125 to each side.
constexpr const char* kInterfaceVertex = R"(
void Vertex() {
  gl_Position = _Canvas * vec4(position, 1.0);
  tone = vec4(color.rgb * color.a, color.a);
  pictureUv = uv0.xyz;
  kind = uv0.w;
  tint = uv1;
  dodge = uv2;
}
)";

// A kind below 0 is a plain shape, 0 an image; above, its whole part less one is the distance at which a letter's edge
// lies in 255ths, and the rest how soft the edge is.
constexpr const char* kInterfaceFragment = R"(
vec4 Fragment() {
  vec4 shown = tone;
  if (kind >= 1.0) {
    float level = texture(_Glyphs, pictureUv.xy).r;
    float edge = floor(kind - 1.0) / 255.0;
    float width = max(fwidth(level) * 0.7, 0.002) + fract(kind) * 0.5;
    shown *= smoothstep(edge - width, edge + width, level);
  } else if (kind >= 0.0) {
    shown *= texture(_MainTex, pictureUv.xy);
  }
  shown.rgb = mix(shown.rgb, vec3(dot(shown.rgb, vec3(0.299, 0.587, 0.114))), pictureUv.z);
  shown.rgb = mix(shown.rgb, tint.rgb * shown.a, tint.a);
  shown.rgb = min(shown.rgb / max(1.0 - dodge.rgb * dodge.a, 0.004), vec3(shown.a));
  return shown;
}
)";

// Used by Copy and Blur, which both have to declare pictureUv in their shared text. The uv from 0
// to 1 is stretched to the screen's -1 to 1.
constexpr const char* kScreenVertex = R"(
void Vertex() {
  pictureUv = ScreenUv();
  gl_Position = vec4(pictureUv * 2.0 - 1.0, 0.0, 1.0);
}
)";

// One read for each pixel is enough as long as the copy isn't smaller than the region; otherwise
// pixels in between would be skipped. The shrinking pass below therefore averages 16 reads, at
// -0.375, -0.125, 0.125 and 0.375 of the covered width and height around the middle.
constexpr const char* kCopyFragment = R"(
vec4 Fragment() { return texture(_MainTex, _Region.xy + pictureUv * _Region.zw); }
)";

// The middle of all that a pixel covers, where the copy is smaller.
constexpr const char* kShrinkFragment = R"(
vec4 Fragment() {
  vec2 middle = _Region.xy + pictureUv * _Region.zw;
  vec2 quarter = vec2(dFdx(middle.x), dFdy(middle.y)) * 0.25;
  vec4 sum = vec4(0.0);
  for (int i = 0; i < 16; ++i) sum += texture(_MainTex, middle + (vec2(i & 3, i >> 2) - 1.5) * quarter);
  return sum / 16.0;
}
)";

// Five neighbours in four reads: the hardware mixes two of them in each.
constexpr const char* kBlurLibrary = R"(
passed vec2 pictureUv;
vec4 Blur(vec2 direction) {
#ifdef VERTEX
  return vec4(0.0);
#else
  vec2 texel = direction / vec2(textureSize(_MainTex, 0));
  vec4 sum = texture(_MainTex, pictureUv) * 0.2270270;
  sum += (texture(_MainTex, pictureUv + texel * 1.3846153) + texture(_MainTex, pictureUv - texel * 1.3846153)) * 0.3162162;
  sum += (texture(_MainTex, pictureUv + texel * 3.2307692) + texture(_MainTex, pictureUv - texel * 3.2307692)) * 0.0702703;
  return sum;
#endif
}
)";

// Depth is not written, so a translucent surface can't hide what is drawn behind it later.
constexpr RenderState kTranslucent{.blend = Blend::Alpha, .writeDepth = false};
// Without a depth test, the order of drawing alone decides what covers what.
constexpr RenderState kFlat{.blend = Blend::Alpha, .cull = Cull::Off, .depth = DepthTest::Always, .writeDepth = false};
// For flat pieces that can be seen from both sides. A ribbon's corners may also turn either way
// round, depending on where its ends lie.
constexpr RenderState kThin{.blend = Blend::Alpha, .cull = Cull::Off, .writeDepth = false};
// For passes that fill their target: depth is neither tested nor changed.
constexpr RenderState kReplace{.cull = Cull::Off, .depth = DepthTest::Always, .writeDepth = false};

// White leaves the picture's colours as they are. These vectors are filled while the program
// starts, so StandardShaders() must not be called by another file's static initialiser, which
// could run earlier.
const std::vector<ShaderValue> kSurface{{"_BaseColor", {1, 1, 1, 1}}, {"_MainTex", {}, true}};
// With these values emission and flash do nothing. Setting only the colour of _Emission gives it
// full strength, and raising only the alpha of _Flash gives a white flash.
const std::vector<ShaderValue> kLitSurface{{"_BaseColor", {1, 1, 1, 1}},
                                           {"_Emission", {0, 0, 0, 1}},  // its strength in alpha
                                           {"_Flash", {1, 1, 1, 0}},     // covers the surface as far as alpha says
                                           {"_MainTex", {}, true}};

}  // namespace

std::vector<ShaderSource> StandardShaders() {
  // Glow keeps the depth and culling of kTranslucent and differs only in how it blends.
  RenderState glow = kTranslucent;
  glow.blend = Blend::Add;
  // Each entry has a name, the kind of input, values with their defaults, the shared text and the
  // passes. The order of passes counts: Copy has the plain copy first and the shrinking one
  // second, Blur goes across first and then down. Blur's weights add up to 1, so repeated steps
  // keep the brightness.
  return {
      {"Lit", ShaderInput::Mesh, kLitSurface, kLitShared, {{{}, kLitVertex, kLitFragment}}},
      {"LitClear", ShaderInput::Mesh, kLitSurface, kLitShared, {{kTranslucent, kLitVertex, kLitFragment}}},
      {"Unlit", ShaderInput::Mesh, kSurface, kUnlitShared, {{{}, kUnlitVertex, kUnlitFragment}}},
      {"UnlitClear", ShaderInput::Mesh, kSurface, kUnlitShared, {{kTranslucent, kUnlitVertex, kUnlitFragment}}},
      {"Glow", ShaderInput::Mesh, kSurface, kUnlitShared, {{glow, kUnlitVertex, kGlowFragment}}},
      {"Spot",
       ShaderInput::Mesh,
       {{"_BaseColor", {1, 1, 1, 1}}, {"_Spot", {0, 1, 0, 0}}},
       kSpotShared,
       {{kThin, kSpotVertex, kSpotFragment}}},
      {"Ribbon",
       ShaderInput::Mesh,
       {{"_BaseColor", {1, 1, 1, 1}}, {"_EndColor", {1, 1, 1, 1}}, {"_Ribbon", {}}},
       kRibbonShared,
       {{kThin, kRibbonVertex, kRibbonFragment}}},
      {"Sprite",
       ShaderInput::Mesh,
       {{"_BaseColor", {1, 1, 1, 1}}, {"_Region", {0, 0, 1, 1}}, {"_MainTex", {}, true}},
       kUnlitShared,
       {{kThin, kSpriteVertex, kSpriteFragment}}},
      {"ShadowCaster",
       ShaderInput::Mesh,
       {},
       "",
       {{{.writeColor = false, .depthBias = true}, kShadowVertex, "vec4 Fragment() { return vec4(0.0); }"}}},
      {"Sky",
       ShaderInput::Screen,
       {},
       "passed vec3 ray;",
       {{{.cull = Cull::Off, .writeDepth = false}, kSkyVertex, kSkyFragment}}},
      {"Interface", ShaderInput::Interface, {}, kInterfaceShared, {{kFlat, kInterfaceVertex, kInterfaceFragment}}},
      {"Copy",
       ShaderInput::Screen,
       {{"_Region", {0, 0, 1, 1}}},
       "passed vec2 pictureUv;",
       {{kReplace, kScreenVertex, kCopyFragment}, {kReplace, kScreenVertex, kShrinkFragment}}},
      {"Blur",
       ShaderInput::Screen,
       {},
       kBlurLibrary,
       {{kReplace, kScreenVertex, "vec4 Fragment() { return Blur(vec2(1.0, 0.0)); }"},
        {kReplace, kScreenVertex, "vec4 Fragment() { return Blur(vec2(0.0, 1.0)); }"}}},
  };
}

const char* ShaderLibrary() {
  // In Shadow, before and after add up to 4 on each axis, so the four weights add up to 16, by
  // which the sum is divided. Shadows fade over the last eighth of their distance. Light lets the
  // sun reach to a facing of -0.15, where its share is 0; beyond that Shadow isn't asked, as it
  // would be multiplied by 0.
  return R"(
uniform mat4 _ViewProjection;
uniform mat4 _InverseViewProjection;
uniform vec4 _CameraPosition;
uniform mat4 _Canvas;
uniform vec4 _FogColor;
uniform vec4 _FogRange;          // start, 1 / (end - start)
uniform vec4 _SkyColor;
uniform vec4 _LightDirection;    // towards the light
uniform vec4 _LightColor;        // the colours from here on are linear
uniform vec4 _AmbientSky;
uniform vec4 _AmbientSide;
uniform vec4 _AmbientGround;
uniform mat4 _ShadowMatrix;
uniform vec4 _ShadowShape;       // strength, size of a pixel, distance at which they end, normal offset
uniform sampler2DShadow _ShadowMap;

vec3 ToLinear(vec3 c) { return c * (c * (c * 0.305306011 + 0.682171111) + 0.012522878); }
// Bright light bends softly towards white instead of being cut off.
vec3 ToScreen(vec3 c) {
  vec3 over = max(c - 0.7, 0.0);
  c = min(c, 0.7) + over / (1.0 + over * 2.2);
  vec3 a = sqrt(c), b = sqrt(a), d = sqrt(b);  // close to the curve of sRGB, and cheaper
  return clamp(0.662002687 * a + 0.684122060 * b - 0.323583601 * d - 0.0225411470 * c, 0.0, 1.0);
}

float FogAmount(vec3 world) {
  float amount = clamp((distance(world, _CameraPosition.xyz) - _FogRange.x) * _FogRange.y, 0.0, 1.0);
  return amount * amount * (3.0 - 2.0 * amount);
}
vec3 Fog(vec3 shown, vec3 world) { return mix(shown, _FogColor.rgb, FogAmount(world)); }

// The fog's colour up to a little above the horizon, then the sky's; warm around the light.
vec3 Sky(vec3 direction) {
  float height = smoothstep(0.02, 0.55, direction.y);
  vec3 color = mix(_FogColor.rgb, _SkyColor.rgb, height);
  float glow = max(dot(direction, _LightDirection.xyz), 0.0);
  float wide = glow * glow, near = wide * wide * wide;
  near *= near * near * near;
  return min(color + _LightColor.rgb * (0.16 * near + 0.05 * wide) * height, vec3(1.0));
}

float Shadow(vec3 world, vec3 normal) {
#ifdef VERTEX
  return 1.0;
#else
  if (_ShadowShape.x <= 0.0) return 1.0;
  vec3 at = (_ShadowMatrix * vec4(world + normal * _ShadowShape.w, 1.0)).xyz;
  // Four reads of two by two pixels each, weighted so that they make a smooth slope three pixels wide.
  vec2 place = at.xy / _ShadowShape.y + 0.5;
  vec2 corner = floor(place);
  vec2 part = place - corner;
  corner -= 0.5;
  vec2 before = 3.0 - 2.0 * part, after = 1.0 + 2.0 * part;
  vec4 reads = (corner.xyxy + vec4((2.0 - part) / before - 1.0, part / after + 1.0)) * _ShadowShape.y;
  float lit = texture(_ShadowMap, vec3(reads.xy, at.z)) * before.x * before.y +
              texture(_ShadowMap, vec3(reads.zy, at.z)) * after.x * before.y +
              texture(_ShadowMap, vec3(reads.xw, at.z)) * before.x * after.y +
              texture(_ShadowMap, vec3(reads.zw, at.z)) * after.x * after.y;
  float fade = clamp((_ShadowShape.z - distance(world, _CameraPosition.xyz)) * 8.0 / _ShadowShape.z, 0.0, 1.0);
  return 1.0 - _ShadowShape.x * fade * (1.0 - lit / 16.0);
#endif
}

// What sky, surroundings and ground give.
vec3 Ambient(vec3 normal) {
  return normal.y > 0.0 ? mix(_AmbientSide.rgb, _AmbientSky.rgb, normal.y)
                        : mix(_AmbientSide.rgb, _AmbientGround.rgb, -normal.y);
}

// All light that reaches a place: the sun, which wraps softly around shapes, and what comes from everywhere.
vec3 Light(vec3 world, vec3 normal) {
  float facing = dot(normal, _LightDirection.xyz);
  float sun = clamp((facing + 0.15) / 1.15, 0.0, 1.0);
  float shadow = facing > -0.15 ? Shadow(world, normal) : 1.0;
  vec3 toCamera = normalize(_CameraPosition.xyz - world);
  float rim = 1.0 - max(dot(normal, toCamera), 0.0);
  rim *= rim;
  return _LightColor.rgb * sun * shadow + Ambient(normal) * (1.0 + 0.6 * rim * rim);
}
)";
}

}  // namespace engine
