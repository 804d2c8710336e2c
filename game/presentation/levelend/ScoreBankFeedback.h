#pragma once
#include <cstdint>
#include <functional>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace engine {
class Rect;
}

namespace game {
class HudBurst;

// How points land on the score of the HUD: something flies there, the score jumps and lights up, and counts up. All in
// real time.
class ScoreBankFeedback : public Component {
 public:
  static Ref<ScoreBankFeedback> Instance() { return instance_; }  // null while it is disabled

  Ref<Rect> scoreAnchor;
  Ref<HudBurst> burst;
  float flyDuration = 0.35f;
  Ease flyEase = Ease::InBack;
  float flyEndScale = 1;   // of what flies, when it lands
  float flyFadeStart = 1;  // the part of the way after which it fades; 1: not at all
  float scorePunch = 0.5f, scorePunchDuration = 0.3f;
  Color scoreTintColor = {0.12f, 0.9f, 0.185f, 1};
  float scoreTintIn = 0.08f, scoreTintOut = 0.5f;  // out 0: no light
  float countUpDuration = 0.45f;
  Ease countUpEase = Ease::OutQuad;

  Playback Fly(Rect& root, Ref<Group> group, Vec2 targetOffset, std::function<void()> onLanded);
  void Land(bool playBurst);
  Routine CountUp(std::int64_t amount, std::function<void(std::int64_t delta)> onDelta) const;
  void EndPunch();       // the score has the size that its author gave it
  void ResetFeedback();  // ends what still moves

 protected:
  void OnCreated() override;
  void OnEnabled() override { instance_ = this; }
  void OnDisabled() override;

 private:
  Vec2 ScoreCenter(const Rect& flying) const;  // on the canvas
  void Punch();
  void Tint();
  void EndTint();

  inline static Ref<ScoreBankFeedback> instance_;
  Ref<Label> scoreLabel_;
  Vec3 scoreAnchorScale_ = {1, 1, 1};
  Color scoreLabelColor_;
  Playback punch_, tint_;
};

}  // namespace game
