#pragma once
#include "game/Game.h"

namespace engine {
class Rect;
}

namespace game {
class colorSchemen;

// In the HUD, above everything that makes the level end a feast: says where the score is. Switched off, it takes all of
// that with it.
class LevelFinishFeelController : public Component {
 public:
  Ref<Rect> scoreAnchor;
  Ref<Label> scoreText;     // found below the anchor when none is given
  Ref<Camera> worldCamera;  // the main one when none is given
  Ref<game::colorSchemen> colorScheme;

  Ref<Camera> WorldCamera() const;

  // Of the score as it is written now, from (0, 0) to (1, 1); on the canvas.
  Vec2 ScorePoint(Vec2 normalized);

 protected:
  void OnCreated() override;
};

// Base of what listens to the events of the level end.
class LevelFinishFeelFeature : public Component {
 protected:
  Ref<LevelFinishFeelController> Context();

 private:
  Ref<LevelFinishFeelController> context_;
};

}  // namespace game
