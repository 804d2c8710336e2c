#pragma once
#include <string>

#include "engine/ui/Picture.h"
#include "engine/ui/Rect.h"

namespace scenes {

// Below a panel that comes over everything without a popup manager: what lies behind it, blurred and out of reach.
engine::Drawing& AddCover(engine::Rect& parent, const std::string& name);

}  // namespace scenes
