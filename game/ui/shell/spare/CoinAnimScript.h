#pragma once
#include <functional>
#include <vector>

#include "base/Curve.h"
#include "engine/scene/Template.h"
#include "game/Game.h"

namespace game {

// A burst of coins: they fly apart in a circle, and then to the player's coins, each with a tick under the finger.
class CoinAnimScript : public Component {
 public:
  inline static Ref<CoinAnimScript> Instance;  // the latest one

  Template coin;
  Curve curve = Curve::EaseInOut();  // of the way to the player's coins, over the time from 0 to 1
  bool playing = false;              // there was a burst

  // In screen space they end at a place of its own canvas, otherwise at the target or, without one, at the coins of the
  // level's UI. No coins, no completion; none fly while it sleeps.
  void PlayAnim(int coinCount, bool screenSpace, Ref<Rect> targetOverride = nullptr,
                std::function<void()> onComplete = {});

 private:
  void OnCreated() override;
  void OnDisabled() override;
  Routine Fly(Ref<Rect> flying, Vec2 direction, std::function<Vec2()> findEnd, std::function<void()> onArrived);
  Vec2 EndFor(bool screenSpace, const Ref<Rect>& target) const;

  std::vector<Ref<Rect>> coins_;  // in flight
  double lastSound_ = -1;
};

}  // namespace game
