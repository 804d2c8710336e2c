#pragma once
#include <string>
#include <vector>

#include "base/Curve.h"
#include "base/Event.h"
#include "engine/tween/Ease.h"
#include "engine/ui/Rect.h"
#include "game/common/Game.h"

namespace game {

// Shows that a reward is collected: icons burst out of a source and fade away. Then they reach a target one by one,
// invisibly, and the target swells for each icon.
//
//   burst->SetSprite("icons/gem-stone");
//   burst->Trigger(12, rewardIcon, counterIcon);
class TuftCurrencyExplosion : public Element {
 public:
  Event<TuftCurrencyExplosion&> ExplosionComplete;
  Event<> ObjectComplete;  // raised for each icon that lands

  Ref<Rect> source, target;
  float size = 20;  // half the width of an icon, in canvas units like all lengths
  float explodeInterval = 0.01f, explodeDuration = 0.5f;
  Vec2 explodeDistanceRange = {40, 80}, explodeAngleRange = {0, 360};  // lowest and highest; 0 is up, clockwise
  Ease explodeEaseType = Ease::OutQuad;
  Curve alphaCurve = Curve::Linear(0, 1, 1, 0);  // during the burst
  float collectInterval = 0, collectDuration = 0.5f;
  Ease collectEaseType = Ease::InQuad;
  float targetScale = 1.2f, targetScaleDuration = 0.1f;
  Ease targetScaleEase = Ease::InQuad;

  void SetSprite(const std::string& name);
  base::Color Color() const { return color_; }
  void SetColor(base::Color color) { color_ = color; }

  // Each of these functions restarts the effect, even while icons fly. If `source` or `target` is null, nothing flies
  // and no event is raised.
  void Trigger(int count);
  void Trigger(int amount, Ref<Rect> from, Ref<Rect> to);
  void Trigger(int amount, Ref<Rect> targetTransform);
  void Stop();  // immediately, without an event

  // ---- for callers outside this game ----
  void TriggerFrom(int amount, Ref<Rect> from);

 private:
  enum class ParticleState { Exploding, Waiting, Collecting };
  struct CurrencyParticle {
    Vec2 Point = {};
    float Duration = 0;  // time in the present state
    float Alpha = 0;
    ParticleState State = ParticleState::Exploding;
    Vec2 ExplodeDestination = {};
    Vec2 CollectPoint = {};
    float CollectDuration = 0;  // seconds to wait before the flight to the target begins
  };
  void OnFrame() override;
  void OnDisabled() override;
  bool Paints() const override { return activeStartIndex_ < activeCount_; }
  void Paint(Brush& brush, Vec2 size) override;
  Vec2 RandomDestination() const;
  void Join(float seconds);
  bool Step(std::size_t index, float seconds);  // returns true when the icon has landed
  void BeginPulse();
  void Pulse(float seconds);
  void EndPulse();

  const Sprite* sprite_ = nullptr;
  base::Color color_;
  std::vector<CurrencyParticle> particles_;  // never shrinks
  std::size_t count_ = 0, activeCount_ = 0;  // icons of this burst, and how many have appeared
  std::size_t activeStartIndex_ = 0;         // all icons before this index have landed
  int landed_ = 0;                           // landed icons whose event is not raised yet
  bool emit_ = false, doScale_ = false;
  Ref<Rect> swollen_;  // the target that is enlarged now, perhaps of an earlier burst
  Vec2 sourceLocalPosition_, targetLocalPosition_;
  float explodeIntervalTimer_ = 0, scaleTimer_ = 0;
};

}  // namespace game
