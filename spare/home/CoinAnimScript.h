#pragma once
#include <functional>
#include <vector>

#include "base/Curve.h"
#include "engine/scene/Template.h"
#include "game/common/Game.h"

namespace game {

// A burst of coins: they fly apart in a circle, then to the player's coins. The phone vibrates when one arrives.
class CoinAnimScript : public Component {
 public:
  static Ref<CoinAnimScript> Instance() { return instance_; }  // the latest instance

  Template coin;
  Curve curve = Curve::EaseInOut();  // progress on the way to the player's coins, over time from 0 to 1
  bool playing = false;              // stays true after the first burst

  // `screenSpace`: coins end at a fixed place of this object's canvas. Otherwise they end at `targetOverride`; if that
  // is null, at the coin display of the level's UI. Never calls `onComplete` if `coinCount` is 0. Does nothing while
  // this object is inactive.
  void PlayAnim(int coinCount, bool screenSpace, Ref<Rect> targetOverride = nullptr,
                std::function<void()> onComplete = {});

 private:
  void OnCreated() override;
  void OnDisabled() override;
  Routine Fly(Ref<Rect> flying, Vec2 direction, std::function<Vec2()> findEnd, std::function<void()> onArrived);
  Vec2 EndFor(bool screenSpace, const Ref<Rect>& target) const;

  inline static Ref<CoinAnimScript> instance_;
  std::vector<Ref<Rect>> coins_;  // flying coins
  double lastSound_ = -1;
};

}  // namespace game
