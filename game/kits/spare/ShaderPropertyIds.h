#pragma once

namespace game {

// Properties of materials by what the engine knows them: their names.
struct ShaderPropertyIds {
  static constexpr const char* Alpha = "_Alpha";  // for shaders to come; those here fade by "_Transparency"
};

}  // namespace game
