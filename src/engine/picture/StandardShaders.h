#pragma once

#include <vector>

#include "engine/picture/Shader.h"

namespace engine {

// The shaders that always exist:
//
//   Lit          a renderer's mesh in the scene's light, shadows and fog
//   LitClear     the same, translucent by its colour's alpha
//   Unlit        plain colours in fog; UnlitClear translucent, Glow adds to what is behind
//   Spot         a round shape on a square, see there; Ribbon a piece of a line; Sprite a part of a picture
//   ShadowCaster what shadow maps are drawn with
//   Sky          a gradient from the fog's colour up
//   Interface    images, plain shapes and text of the interface, see InterfaceBatch
//   Copy         a region of _MainTex; the second pass is for smaller copies
//   Blur         one step in two passes, across and down, reading _MainTex
std::vector<ShaderSource> StandardShaders();

// What every shader can call.
const char* ShaderLibrary();

}  // namespace engine
