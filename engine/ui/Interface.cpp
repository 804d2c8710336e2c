#include "engine/ui/Interface.h"

#include "engine/input/Pointer.h"

namespace engine {
void Interface::HandleTouches() {}
void Interface::LayOut() {}
void Interface::Draw() {}
std::vector<Interface::Seen> Interface::WhatIsSeen() { return {}; }
bool Pointer::IsOverUi() { return false; }
}  // namespace engine
