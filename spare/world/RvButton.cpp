#include "spare/world/RvButton.h"

#include "engine/ui/Label.h"

namespace game {

void RvButton::SetText(const std::string& shown) { text->SetText(shown); }

}  // namespace game
