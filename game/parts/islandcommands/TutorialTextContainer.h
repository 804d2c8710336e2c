#pragma once
#include <string>

#include "engine/ui/Label.h"
#include "game/common/Game.h"

namespace game {

// A speech bubble for lessons. Steps refer to it by the name of its object.
class TutorialTextContainer : public Component {
 public:
  Ref<Label> text;
  void SetText(const std::string& shown) { text->SetText(shown); }
};

}  // namespace game
