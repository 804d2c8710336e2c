#pragma once
#include <string>

#include "game/common/helpers/SingletonMB.h"

namespace game {
class FeedbackUI;

// Shows "Level up!" over the tower at each new level of the endless mode.
class FeedbackUIManager : public SingletonMB<FeedbackUIManager> {
 public:
  Vec2 levelUpPosition;  // from the middle of the upper edge of the UI's safe area

  void SpawnLevelUpFeedbackUI(const std::string& text);  // shows the text in place of "Perfect!" and the like
  bool IsCalling() const;                                // true while the text is visible

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLevelIncrease();

  Ref<FeedbackUI> shown_;
};

}  // namespace game
