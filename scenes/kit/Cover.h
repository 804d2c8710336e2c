#pragma once
#include <string>

#include "engine/ui/Picture.h"
#include "engine/ui/Rect.h"

namespace scenes {

// Tints everything behind a popup.
inline const base::Color CoverColor = base::Color::Hex("2E1C7A").WithAlpha(0.55f);

// For a panel that opens without PopupManager: fills `parent` with a cover that tints and blurs everything behind it,
// and blocks touches. Add the panel after the cover.
engine::Drawing& AddCover(engine::Rect& parent, const std::string& name);

}  // namespace scenes
