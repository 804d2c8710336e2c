#pragma once
#include <cstdint>
#include <functional>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace engine {
class Rect;
}

namespace game {
class HudBurst;

// Effects for points that are added to the score in the HUD: a label flies to the score, the score swells, changes its
// colour, and counts up. All times are real time.
class ScoreBankFeedback : public Component {
 public:
  static Ref<ScoreBankFeedback> Instance() { return instance_; }  // null while the component is disabled

  Ref<Rect> scoreAnchor;
  Ref<HudBurst> burst;
  float flyDuration = 0.35f;
  Ease flyEase = Ease::InBack;
  float flyEndScale = 1;   // size of the flying label when it lands, relative to its size at the start
  float flyFadeStart = 1;  // part of `flyDuration` after which the label fades; 1: it does not fade
  float scorePunch = 0.5f, scorePunchDuration = 0.3f;
  Color scoreTintColor = {0.12f, 0.9f, 0.185f, 1};
  // Seconds to take the colour, and seconds to lose it. If `scoreTintOut` is 0, the score keeps its own colour.
  float scoreTintIn = 0.08f, scoreTintOut = 0.5f;
  float countUpDuration = 0.45f;
  Ease countUpEase = Ease::OutQuad;

  Playback Fly(Rect& root, Ref<Group> group, Vec2 targetOffset, std::function<void()> onLanded);
  void Land(bool playBurst);
  Routine CountUp(std::int64_t amount, std::function<void(std::int64_t delta)> onDelta) const;
  void EndPunch();       // restores the size of the score at once
  void ResetFeedback();  // ends all effects except flying labels and CountUp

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
