#pragma once
#include <string>

#include "game/kits/SingletonMB.h"

namespace game {
class FeedbackUI;

// Announces each new level of the endless tower.
class FeedbackUIManager : public SingletonMB<FeedbackUIManager> {
 public:
  Vec2 levelUpPosition;  // in the UI's safe area

  void SpawnLevelUpFeedbackUI(const std::string& text);  // replaces any praise on the screen
  bool IsCalling() const;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLevelIncrease();

  Ref<FeedbackUI> shown_;
};

}  // namespace game
