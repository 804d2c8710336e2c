#pragma once
#include <string>

#include "base/Gradient.h"
#include "game/common/Game.h"

namespace game {

// Sets the text of the label on the same object each time the component is enabled.
class LocalizedText : public Component {
 public:
  std::string textID;
  std::string XXX;  // replaces XXX in the text
  bool capitalized = false;
  bool randomColor = false;
  Gradient colorRange;  // the random colour comes from this range

 private:
  void OnEnabled() override;
};

}  // namespace game
