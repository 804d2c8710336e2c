#include "game/run/finish/LevelFinishFeelController.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/ui/Label.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/run/finish/LevelFinishFeelEvents.h"

namespace game {

void LevelFinishFeelController::OnCreated() {
  if (!LevelFinishFeelEvents::AnyEnabled()) Object().SetActive(false);
}

Ref<Camera> LevelFinishFeelController::WorldCamera() const { return worldCamera ? worldCamera : Camera::Main(); }

Vec2 LevelFinishFeelController::ScorePoint(Ref<Rect> space, Vec2 normalized) {
  if (!scoreAnchor) return {};
  if (!scoreText) scoreText = scoreAnchor->FindBelow<Label>();
  const Vec2 part = {std::clamp(normalized.x, 0.0f, 1.0f), std::clamp(normalized.y, 0.0f, 1.0f)};
  const Vec2 size = scoreAnchor->Size();
  const bool isWritten = scoreText && scoreText->IsAwake() && scoreText->LetterCount() > 0;
  const Vec2 point =
      isWritten ? PointOfText(*scoreText, part) : scoreAnchor->ToCanvas({size.x * part.x, size.y * part.y});
  return space ? space->FromCanvas(point) : point;
}

Ref<LevelFinishFeelController> LevelFinishFeelFeature::Context() {
  if (!context_) context_ = FindAbove<LevelFinishFeelController>();
  return context_;
}

}  // namespace game
