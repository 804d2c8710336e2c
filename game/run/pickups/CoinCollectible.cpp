#include "game/run/pickups/CoinCollectible.h"

#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/common/config/TowerConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/run/ball/mc.h"
#include "game/run/hud/CollectedCoins.h"
#include "game/run/missions/SingularMissionsManager.h"
#include "game/run/tower/Base.h"
#include "game/save/CurrencyManager.h"

namespace game {

void CoinCollectible::Collect() {
  if (coll) coll->SetEnabled(false);
  const int value = Config<CoinsCollecting>().Value;
  CurrencyManager::AddCurrency(value);
  SingularMissionsManager::Report("COLLECT_COINS", 1);
  if (effect) effect->Play();
  SagaMapSoundManager::Play(SagaMapSoundEffectType::CoinCollect);
  if (const auto hud = Expected<CollectedCoins>()) hud->CoinCollectAnimation(value);
  Place().ScaleTo(0, 0.5f).Ease(Ease::InBack, 1.5f).Play(this);
  if (const Ref<Base> tower = Expected<Base>()) tower->RegisterDetachedLevelObject(Object());
  if (const Ref<mc> ball = Expected<mc>()) {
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
