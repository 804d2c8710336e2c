#pragma once
#include "base/Maths.h"

namespace engine {

// The colours of the sky during the fever, in which the ball breaks the ring that it hits. They are the same in every
// level, so rings of all themes must stand out from them, too.
struct FeverSky {
  inline static const base::Color Top = base::Color::Hex("5A1FA8"), Bottom = base::Color::Hex("FFB08A");
};

}  // namespace engine
