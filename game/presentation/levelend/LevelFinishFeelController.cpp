#include "game/presentation/levelend/LevelFinishFeelController.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/ui/Label.h"
#include "game/presentation/levelend/LevelFinishFeelEvents.h"

namespace game {

void LevelFinishFeelController::OnCreated() {
  if (!LevelFinishFeelEvents::AnyEnabled()) Object().SetActive(false);
}

Ref<Camera> LevelFinishFeelController::WorldCamera() const { return worldCamera ? worldCamera : Camera::Main(); }

Vec2 LevelFinishFeelController::ScorePoint(Ref<Rect> space, Vec2 normalized) {
  if (!scoreAnchor) return {};
  if (!scoreText) scoreText = scoreAnchor->FindBelow<Label>();
  const auto pointOf = [normalized](const Rect& area, Vec2 size) {
    const auto aside = [](float part) { return std::clamp(part, 0.0f, 1.0f) - 0.5f; };
    const Vec2 middle = area.Size() * 0.5f;
    return area.ToCanvas(middle + Vec2{size.x * aside(normalized.x), size.y * aside(normalized.y)});
  };
  const bool isWritten = scoreText && scoreText->IsAwake() && !scoreText->Text().empty();
  const Vec2 point =
      isWritten ? pointOf(scoreText->Area(), scoreText->TextSize()) : pointOf(*scoreAnchor, scoreAnchor->Size());
  return space ? space->FromCanvas(point) : point;
}

Ref<LevelFinishFeelController> LevelFinishFeelFeature::Context() {
  if (!context_) context_ = FindAbove<LevelFinishFeelController>();
  return context_;
}

}  // namespace game
