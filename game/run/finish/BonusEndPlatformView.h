#pragma once
#include <optional>

#include "game/levels/rings/GamePlatformView.h"

namespace game {

// A platform that multiplies the score of the level.
class BonusEndPlatformView : public GamePlatformView {
 public:
  int Value = 0;  // 0 on the first platform, which multiplies nothing
  std::optional<Color> PlatformColor;
  bool isFinishPlatform = false;  // true for the last platform
  bool Active = true;             // false: hidden in this level

  void Setup(int value, Ref<Material> material);
  void Highlight();
  void SetAsFinishPlatform() { isFinishPlatform = true; }

 protected:
  void OnTriggerEnter(Collider& collider) override;

 private:
  void ShowValue();

  std::vector<Ref<Renderer>> renderers_;  // the pieces of the platform, without labels
  bool hit_ = false;
};

}  // namespace game
