/*
 * Tells the level-end effects where the score stands on the HUD and which camera shows the world,
 * and switches its own object off at creation when none of these effects is enabled.
 */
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
  // Free space times alignment gives the corner of the text, and normalized then runs across the
  // text alone: area 200 wide, text 80, align 0.5, normalized 1 gives 120 * 0.5 + 80 = 140.
  const auto pointOf = [normalized](const Rect& area, Vec2 size, Vec2 align) {
    const Vec2 free = area.Size() - size;
    return area.ToCanvas({free.x * align.x + size.x * std::clamp(normalized.x, 0.0f, 1.0f),
                          free.y * align.y + size.y * std::clamp(normalized.y, 0.0f, 1.0f)});
  };
  const bool isWritten = scoreText && scoreText->IsAwake() && !scoreText->Text().empty();
  // The anchor passes its full size, so no free space is left and the alignment has no effect.
  const Vec2 point = isWritten ? pointOf(scoreText->Area(), scoreText->TextSize(), scoreText->Style().align)
                               : pointOf(*scoreAnchor, scoreAnchor->Size(), {});
  return space ? space->FromCanvas(point) : point;
}

Ref<LevelFinishFeelController> LevelFinishFeelFeature::Context() {
  if (!context_) context_ = FindAbove<LevelFinishFeelController>();
  return context_;
}

}  // namespace game
