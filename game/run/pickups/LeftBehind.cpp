#include "game/run/pickups/LeftBehind.h"

#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/common/helpers/Expected.h"
#include "game/run/ball/mc.h"

namespace game {

void LeftBehind::OnFrame() {
  constexpr float outOfReach = 12.5f;  // a bounce is 9 high, and the ball touches items up to 3 above it
  constexpr float revived = -2;        // only a revive lifts the ball that far above the item
  constexpr float seconds = 0.1f;      // short, since the item is close to the score
  const Ref<mc> ball = Expected<mc>();
  if (!ball) return;
  const float above = Place().Position().y - ball->Place().Position().y;
  if (!isGone_ && above > outOfReach) {
    isGone_ = true;
    scale_ = Place().Scale();
    Place().ScaleTo(0, seconds).Play(this);
  } else if (isGone_ && above < revived) {
    isGone_ = false;
    StopTweens(this);
    Place().SetScale(scale_);
  }
}

}  // namespace game
