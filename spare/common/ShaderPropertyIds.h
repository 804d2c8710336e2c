#pragma once

namespace game {

// The names of material properties. The engine identifies properties by their names.
struct ShaderPropertyIds {
  static constexpr const char* Alpha = "_Alpha";  // for future shaders; the current shaders fade with "_Transparency"
};

}  // namespace game
