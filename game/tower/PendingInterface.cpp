// Until the controls of the interface have their bodies.
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"

namespace engine {
void Group::SetAlpha(float) {}
void Group::SetBlocksTouches(bool) {}
void Group::SetInteractable(bool) {}
void Label::SetText(const std::string&) {}
}  // namespace engine
