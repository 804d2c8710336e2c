#pragma once
#include <string>

#include "game/run/pickups/CollectibleBase.h"

namespace game {

// A letter in the tower.
class LetterPickUp : public CollectibleBase {
 public:
  Ref<Renderer> letterPosition;  // displays the letter
  Ref<Transform> model;          // floats and faces the camera; if null, only the letter does
  Ref<Particles> pickFX;

  void SetLetter(const std::string& letter);

 private:
  void OnStart() override;
  void OnLateFrame() override;
  void Collect() override;
};

}  // namespace game
