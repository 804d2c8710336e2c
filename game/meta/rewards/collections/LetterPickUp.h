#pragma once
#include <string>

#include "game/tower/CollectibleBase.h"

namespace game {

// A letter in the tower.
class LetterPickUp : public CollectibleBase {
 public:
  Ref<Renderer> letterPosition;  // shows it
  Ref<Transform> model;          // with what it stands on; missing: the letter alone
  Ref<Particles> pickFX;

  void SetLetter(const std::string& letter);

 private:
  void OnStart() override;
  void OnLateFrame() override;
  void Collect() override;
};

}  // namespace game
