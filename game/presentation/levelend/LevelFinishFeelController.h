#pragma once
#include "game/Game.h"

namespace engine {
class Canvas;
class Rect;
}  // namespace engine

namespace game {
class colorSchemen;

// In the HUD, above everything that makes the level end a feast: says where the score is. Switched off, it takes all of
// that with it.
class LevelFinishFeelController : public Component {
 public:
  Ref<Rect> scoreAnchor;
  Ref<engine::Canvas> hudCanvas;
  Ref<Label> scoreText;     // found below the anchor when none is given
  Ref<Camera> worldCamera;  // the main one when none is given
  Ref<game::colorSchemen> colorScheme;

  Ref<Camera> WorldCamera() const;

  // Of the score as it is written now, from (0, 0) to (1, 1). In units of that area, or on the canvas without one.
  Vec2 ScorePoint(Ref<Rect> space, Vec2 normalized);

 protected:
  void OnCreated() override;
};

// Base of what listens to the events of the level end.
class LevelFinishFeelFeature : public Component {
 public:
  Ref<LevelFinishFeelController> Context();

 protected:
  LevelFinishFeelFeature() = default;

 private:
  Ref<LevelFinishFeelController> context_;
};

}  // namespace game
