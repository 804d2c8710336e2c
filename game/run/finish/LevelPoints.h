#pragma once
#include <cstdint>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {
class HudBurst;

// Shows what the points of this level alone become at its end: they leave the total and stand below it until the
// multiplier hits them. MultiplierFeedback then lets the product fly to the total. All times are real time.
class LevelPoints : public Component {
 public:
  Ref<Label> total;  // the points come from there; hidden while nothing else is left of it
  Ref<Rect> root;
  Ref<Label> label;
  Ref<Group> group;
  Ref<HudBurst> burst;  // plays when the multiplier hits the points
  float appearDuration = 0.2f;
  float hitPunch = 0.3f, hitDuration = 0.3f;
  float productStays = 0.45f;  // seconds to read the product before it flies

  void Show(std::int64_t points);       // takes the points off the total on the screen, not off the score
  void Multiply(std::int64_t product);  // call it when the multiplier has arrived
  void Hide();                          // does not change the total on the screen

 protected:
  void OnCreated() override;

 private:
  void Write(std::int64_t points);

  Vec2 home_;
  bool hidesTotal_ = false;
  Playback tween_;
};

}  // namespace game
