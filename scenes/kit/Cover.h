#pragma once
#include <string>

#include "engine/ui/Picture.h"
#include "engine/ui/Rect.h"

namespace scenes {

// Tints everything behind a popup.
inline const base::Color CoverColor = base::Color::Hex("2E1C7A").WithAlpha(0.55f);

// For a panel that opens without PopupManager: blurs everything behind it, and blocks touches there.
engine::Drawing& AddCover(engine::Rect& parent, const std::string& name);

}  // namespace scenes
