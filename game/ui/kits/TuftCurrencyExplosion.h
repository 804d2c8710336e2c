#pragma once
#include <string>
#include <vector>

#include "base/Curve.h"
#include "base/Event.h"
#include "engine/tween/Ease.h"
#include "engine/ui/Rect.h"
#include "game/Game.h"

namespace game {

// Shows a reward being collected: icons burst out of one place and fade, and land one by one at another, which swells
// with each. It fills an area that lies over both.
//
//   burst->SetSprite("icons/gem-stone");
//   burst->Trigger(12, rewardIcon, counterIcon);
class TuftCurrencyExplosion : public Element {
 public:
  Event<TuftCurrencyExplosion&> ExplosionComplete;
  Event<> ObjectComplete;  // for each icon that lands

  Ref<Rect> source, target;
  float size = 20;  // half of an icon's width, in canvas units like all lengths
  float explodeInterval = 0.01f, explodeDuration = 0.5f;
  Vec2 explodeDistanceRange = {40, 80}, explodeAngleRange = {0, 360};  // from, to; 0 is up, clockwise
  Ease explodeEaseType = Ease::OutQuad;
  Curve alphaCurve = Curve::Linear(0, 1, 1, 0);  // over the burst
  float collectInterval = 0, collectDuration = 0.5f;
  Ease collectEaseType = Ease::InQuad;
  float targetScale = 1.2f, targetScaleDuration = 0.1f;
  Ease targetScaleEase = Ease::InQuad;

  void SetSprite(const std::string& name);
  base::Color Color() const { return color_; }
  void SetColor(base::Color color) { color_ = color; }

  // Each begins anew, also while icons fly. Without a source and a target nothing flies, and nothing is complete.
  void Trigger(int count);
  void Trigger(int amount, Ref<Rect> from, Ref<Rect> to);
  void Trigger(int amount, Ref<Rect> targetTransform);
  void TriggerFrom(int amount, Ref<Rect> from);
  void Stop();  // at once, without an event

 private:
  enum class ParticleState { Exploding, Waiting, Collecting };
  struct CurrencyParticle {
    Vec2 Point = {};
    float Duration = 0;  // in its state
    float Alpha = 0;
    ParticleState State = ParticleState::Exploding;
    Vec2 ExplodeDestination = {};
    Vec2 CollectPoint = {};
    float CollectDuration = 0;  // until it sets off
  };
  void OnFrame() override;
  void OnDisabled() override;
  bool Paints() const override { return activeStartIndex_ < activeCount_; }
  void Paint(Brush& brush, Vec2 size) override;
  Vec2 RandomDestination() const;
  void Join(float seconds);
  bool Step(std::size_t index, float seconds);  // whether it has landed
  void BeginPulse();
  void Pulse(float seconds);
  void EndPulse();

  const Sprite* sprite_ = nullptr;
  base::Color color_;
  std::vector<CurrencyParticle> particles_;  // grows only
  std::size_t count_ = 0, activeCount_ = 0;  // of this burst; of those, out already
  std::size_t activeStartIndex_ = 0;         // those before it have landed
  int landed_ = 0;                           // not told yet
  bool emit_ = false, doScale_ = false;
  Ref<Rect> swollen_;  // the target, or the one of the burst before
  Vec2 sourceLocalPosition_, targetLocalPosition_;
  float explodeIntervalTimer_ = 0, scaleTimer_ = 0;
};

}  // namespace game
