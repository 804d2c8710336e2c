#pragma once
#include <optional>

#include "game/common/Game.h"

namespace game {

// Shows the ball's progress in the level, between the numbers of this level and the next.
class GameplayProgressBar : public Component {
 public:
  Ref<Label> fromLevelLabel, toLevelLabel;
  Ref<Label> fromLevelLabelLegacy, toLevelLabelLegacy;  // show the same numbers in another place
  Ref<Picture> progressionImage, fromLevelBackground;

  void SetFromLevel(int level);
  void SetToLevel(int level);
  void SetProgressTarget(float target);  // 0 to 1; ignored after CompleteProgress, until ResetProgress
  void CompleteProgress();
  void HideForBonusEnd();
  void ResetProgress();
  void SetFillColor(Color color);
  void ResetFillColor();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  void GoToTarget();

  float progressTarget_ = 0;
  bool progressComplete_ = false;
  bool isProgressAnimating_ = false;  // when false, other code may set the fill of the picture
  std::optional<Color> defaultFillColor_, defaultFromLevelColor_;
};

}  // namespace game
