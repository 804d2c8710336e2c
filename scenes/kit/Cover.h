#pragma once
#include <string>

#include "engine/ui/Picture.h"
#include "engine/ui/Rect.h"

namespace scenes {

// What lies behind a popup takes this colour.
inline const base::Color CoverColor = base::Color::Hex("2E1C7A").WithAlpha(0.55f);

// Below a panel that comes over everything without a popup manager: what lies behind it, blurred and out of reach.
engine::Drawing& AddCover(engine::Rect& parent, const std::string& name);

}  // namespace scenes
