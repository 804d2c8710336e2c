#include "game/tower/CoinCollectible.h"

#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/config/TowerConfigs.h"
#include "game/meta/rewards/skins/CasualUIManager.h"
#include "game/meta/saga/missions/SingularMissionsManager.h"
#include "game/save/CurrencyManager.h"
#include "game/sound/SagaMapSoundManager.h"
#include "game/tower/Base.h"
#include "game/tower/ball/mc.h"

namespace game {

void CoinCollectible::Collect() {
  if (coll) coll->SetEnabled(false);
  const int value = Config<CoinsCollecting>().Value;
  CurrencyManager::AddCurrency(value);
  SingularMissionsManager::Report("COLLECT_COINS", 1);
  if (effect) effect->Play();
  SagaMapSoundManager::Play(SagaMapSoundEffectType::CoinCollect);
  if (const auto hud = CasualUIManager::Instance()) hud->CoinCollectAnimation(value);
  Place().ScaleTo(0, 0.5f).Ease(Ease::InBack, 1.5f).Play(this);
  if (const Ref<Base> tower = Base::Instance()) tower->RegisterDetachedLevelObject(Object());
  if (const Ref<mc> ball = mc::Instance()) {
    Place().SetParent(ball->Place(), Transform::Keep::World);
    StartRoutine(FlyInto(ball->Place()));
  }
}

Routine CoinCollectible::FlyInto(Ref<Transform> ball) {
  constexpr float near = 0.15f, pull = 15;  // `pull`: part of the remaining distance per second
  while (ball && (ball->Position() - Place().Position()).Length() > near) {
    Place().SetPosition(Mix(Place().Position(), ball->Position(), pull * Clock::StepTime));
    co_await PhysicsStep();
  }
  co_await Seconds(2);
  Place().SetParent(nullptr, Transform::Keep::World);
  Object().SetActive(false);
}

}  // namespace game
