#pragma once

namespace engine {
class Templates;
}

namespace scenes {

// Rings with a behaviour of their own, which levels refer to by name: "Ring swinging", "Ring stack", "Ring cracked",
// "Ring glass", "Ring sinking", "Ring paddle" and "Ring button"; and "Mission finish".
void AddSpecialRings(engine::Templates& list);

}  // namespace scenes
