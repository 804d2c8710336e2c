#pragma once
#include "base/Maths.h"

namespace engine {

// In fever, the sky of every level takes these colours, so rings of all themes must stand out from them, too.
struct FeverSky {
  inline static const base::Color Top = base::Color::Hex("5A1FA8"), Bottom = base::Color::Hex("FFB08A");
};

}  // namespace engine
