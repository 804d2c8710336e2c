#pragma once
#include <string>

#include "base/Gradient.h"
#include "game/Game.h"

namespace game {

// Writes a text of the table on the label of its object, whenever it is enabled.
class LocalizedText : public Component {
 public:
  std::string textID;
  std::string XXX;  // for the place of that name in the text
  bool capitalized = false;
  bool randomColor = false;
  Gradient colorRange;  // from which it is taken

 private:
  void OnEnabled() override;
};

}  // namespace game
