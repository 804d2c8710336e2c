#pragma once
#include <string>

#include "game/kits/SingletonMB.h"

namespace game {
class FeedbackUI;

// Calls out every new level of the tower without an end.
class FeedbackUIManager : public SingletonMB<FeedbackUIManager> {
 public:
  Vec2 levelUpPosition;  // in the safe area of the UI

  void SpawnLevelUpFeedbackUI(const std::string& text);  // in place of any praise
  bool IsCalling() const;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLevelIncrease();

  Ref<FeedbackUI> shown_;
};

}  // namespace game
