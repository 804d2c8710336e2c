#pragma once
#include "engine/ui/Rect.h"

namespace engine {

// Hides the parts of its children outside its area, and ignores touches there.
class Mask : public Element {};

}  // namespace engine
