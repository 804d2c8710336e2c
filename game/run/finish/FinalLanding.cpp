#include "game/run/finish/FinalLanding.h"

#include <utility>

#include "engine/physics/Body.h"
#include "engine/scene/Transform.h"
#include "game/run/ball/mc.h"
#include "game/run/effects/BallSquashStretch.h"
#include "game/run/finish/BonusEndPlatformView.h"
#include "game/run/finish/LevelFinishFeelEvents.h"
#include "game/run/tower/Base.h"

namespace game {
using Events = LevelFinishFeelEvents;

void FinalLanding::OnEnabled() {
  if (!Events::Enabled()) return SetEnabled(false);
  Events::FinalHit.Add(this, &FinalLanding::Land);
  Base::OnBaseInitialized.Add(this, &FinalLanding::Reset);
}
void FinalLanding::OnDisabled() {
  Events::FinalHit.Remove(this, &FinalLanding::Land);
  Base::OnBaseInitialized.Remove(this, &FinalLanding::Reset);
  Reset();
}

// Two hops, each lower than the one before. Changes only the height, since the player may still turn the view.
void FinalLanding::Land(Ref<BonusEndPlatformView> platform, Vec3 position) {
  const Ref<mc> ball = mc::Instance();
  if (!ball || !platform) return;
  ball->BallSquashStretchSystem().PlayBounceSquash();
  ball->m_rigidbody().SetKinematic(true);
  const float rest = platform->Place().Position().y + height;
  const auto move = [ball](double now) {
    const Vec3 place = ball->Place().Position();
    ball->Place().SetPosition({place.x, static_cast<float>(now), place.z});
  };
  Sequence hops;
  hops.Then(Change(position.y, rest, 0.05f, move).Ease(Ease::Linear));
  for (const auto& [hop, seconds] : {std::pair(5.0f, 0.17f), std::pair(1.3f, 0.09f)}) {
    hops.Then(Change(rest, rest + hop, seconds, move).Ease(Ease::OutQuad));
    hops.Then(Change(rest + hop, rest, seconds, move).Ease(Ease::InQuad));
  }
  hops_ = hops.InRealTime().Play(ball);
}

}  // namespace game
