#include "game/run/finish/FinalLanding.h"

#include "engine/physics/Body.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/run/ball/mc.h"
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

static void Squash(const mc& ball, Vec3 round, float strength) {
  const Ref<Transform>& body = ball.ballSquashStretch.root;
  if (!body) return;
  const float wide = 1 + 0.22f * strength, high = 1 - 0.26f * strength;
  body->SetScale({round.x * wide, round.y * high, round.z * wide});
  StretchTo(*body, round, 0.25f).Ease(Ease::OutBack, 3).InRealTime().Play(body);
}

// Two hops, each lower than the one before. Changes only the height, since the player may still turn the view.
void FinalLanding::Land(Ref<BonusEndPlatformView> platform, Vec3 position) {
  const Ref<mc> ball = mc::Instance();
  if (!ball || !platform) return;
  ball->m_rigidbody().SetKinematic(true);
  const Ref<Transform> body = ball->ballSquashStretch.root;
  const Vec3 round = body ? body->Scale() : Vec3();
  const float rest = platform->Place().Position().y + height;
  const auto move = [ball](double now) {
    const Vec3 place = ball->Place().Position();
    ball->Place().SetPosition({place.x, static_cast<float>(now), place.z});
  };
  struct Hop {
    float height, seconds;  // seconds for one half
  };
  Sequence hops;
  hops.Then(Change(position.y, rest, 0.05f, move).Ease(Ease::Linear));
  hops.Call([ball, round] { Squash(*ball, round, 1); });
  for (const Hop hop : {Hop{5, 0.17f}, Hop{1.3f, 0.09f}}) {
    hops.Then(Change(rest, rest + hop.height, hop.seconds, move).Ease(Ease::OutQuad));
    hops.Then(Change(rest + hop.height, rest, hop.seconds, move).Ease(Ease::InQuad));
    hops.Call([ball, round, strength = hop.height / 8] { Squash(*ball, round, strength); });
  }
  hops_ = hops.InRealTime().Play(ball);
}

}  // namespace game
