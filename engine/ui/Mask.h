#pragma once
#include "engine/ui/Rect.h"

namespace engine {

// Cuts off what its children show outside its area, and the touches there.
class Mask : public Element {};

}  // namespace engine
