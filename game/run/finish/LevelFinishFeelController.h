#pragma once
#include "game/common/Game.h"

namespace engine {
class Canvas;
class Rect;
}  // namespace engine

namespace game {
class colorSchemen;

// Tells the effects of the level end where the score is. Place it in the HUD, on a parent object of all these effects:
// if the configuration switches the effects off, the controller deactivates this object.
class LevelFinishFeelController : public Component {
 public:
  Ref<Rect> scoreAnchor;
  Ref<engine::Canvas> hudCanvas;
  Ref<Label> scoreText;     // if null, the first label below `scoreAnchor`
  Ref<Camera> worldCamera;  // if null, the main camera
  Ref<game::colorSchemen> colorScheme;

  Ref<Camera> WorldCamera() const;

  // Returns where a part of the visible score text is, in units of `space`, or of the canvas if `space` is null.
  // `normalized` is (0, 0) for the lower left corner of the text, and (1, 1) for the upper right one.
  Vec2 ScorePoint(Ref<Rect> space, Vec2 normalized);

 protected:
  void OnCreated() override;
};

// Base class of components that react to the events of the level end.
class LevelFinishFeelFeature : public Component {
 public:
  Ref<LevelFinishFeelController> Context();

 protected:
  LevelFinishFeelFeature() = default;

 private:
  Ref<LevelFinishFeelController> context_;
};

}  // namespace game
