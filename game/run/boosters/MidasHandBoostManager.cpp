#include "game/run/boosters/MidasHandBoostManager.h"

#include <algorithm>
#include <utility>

#include "engine/render/Material.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/ball/mc.h"
#include "game/run/boosters/BoosterFlash.h"
#include "game/run/hud/CoinView.h"
#include "game/run/tower/Base.h"
#include "game/save/CurrencyManager.h"

namespace game {
constexpr double secondsOfTheHand = 1;
constexpr std::size_t ringsThatSpin = 15;

void MidasHandBoostManager::UseBooster() {
  SuspendForLevelTransition();
  colectedCoint = 0;
  if (fx) fx->Play(fxDistance);
  StartRoutine(Gild());
  HapticController::Play(HapticPreset::Medium);
}

void MidasHandBoostManager::SuspendForLevelTransition() {
  StopRoutines();
  if (!flash_.IsPlaying()) return;
  flash_.Stop();
  ShowGold(0, 1);
}

// ---- ring by ring ----

// Returns how many rings this ring is below the ball; negative if the ball has passed the ring. Searches each time,
// since a revive adds a block between the rings.
static std::ptrdiff_t RingsAhead(const Base& tower, const Ref<GameObject>& ring) {
  const Ref<mc> ball = mc::Instance();
  const auto place = std::ranges::find(tower.platforms, ring) - tower.platforms.begin();
  return place - (ball ? std::max(ball->currentPlatformId, 0) : 0);
}

Routine MidasHandBoostManager::Gild() {
  co_await Seconds(secondsOfTheHand);
  Flash();
  SagaMapSoundManager::Play(SagaMapSoundEffectType::GoldPlatform);
  if (const Ref<CoinView> purse = CoinView::Instance()) purse->SetDisplayedCurrency(CurrencyManager::GetCurrency());
  const Ref<Base> tower = Base::Instance();
  if (!tower) co_return;
  const std::vector<Ref<GameObject>> rings = tower->platforms;
  const std::size_t count = std::min(rings.size(), static_cast<std::size_t>(std::max(maxRings, 0)));
  for (std::size_t i = 0; i < count; ++i) {
    const auto ahead = RingsAhead(*tower, rings[i]);
    if (!rings[i] || !rings[i]->IsActive() || ahead < 0) continue;  // the ball has passed the ring
    GildRing(*rings[i], ahead >= ringsAtRest && i < ringsThatSpin);
    co_await Seconds(delay);
  }
}

void MidasHandBoostManager::GildRing(GameObject& ring, bool spins) {
  if (midasRing) midasRing.Copy(ring.Place().Parent()).Place().SetPosition(ring.Place().Position());
  if (!spins) return;
  StretchTo(ring.Place(), scaleForce, scaleSpeed).Relative().Punch(vibrato, elasticity).Play(this);
  const auto turn = [place = Ref<Transform>(ring.Place()), shown = 0.0](double angle) mutable {
    if (place) place->Turn(Vec3::Up, static_cast<float>(angle - std::exchange(shown, angle)));
  };
  Change(0, 360 * std::exchange(direction_, -direction_), scaleSpeed, turn).Play(this);
}

// ---- the colour of all rings ----

void MidasHandBoostManager::Flash() {
  if (!platformMat) return;
  baseMain_ = shownMain_ = platformMat->Color("_ColorMain");
  baseMid_ = platformMat->Color("_MidColor");
  baseSpec_ = platformMat->Color("_SpecColor");
  const auto gild = [this](double amount) { ShowGold(static_cast<float>(amount), 1.5f); };
  const auto fade = [this](double amount) { ShowGold(1 - static_cast<float>(amount), 1); };
  Sequence steps;
  steps.Then(Change(0, 1, flashingSpeed, gild)).Pause(goldStays).Then(Change(0, 1, flashingSpeed, fade));
  flash_ = steps.Play(this);
}

// Stops if the rings have got other colours in the meantime, as in the endless tower.
void MidasHandBoostManager::ShowGold(float amount, float brightness) {
  if (platformMat->Color("_ColorMain") != shownMain_) return flash_.Stop();
  const Color gold = platformGoldColor, bright{gold.r * brightness, gold.g * brightness, gold.b * brightness};
  shownMain_ = Mix(baseMain_, gold, amount);
  platformMat->SetColor("_ColorMain", shownMain_);
  platformMat->SetColor("_MidColor", Mix(baseMid_, bright, amount));
  platformMat->SetColor("_SpecColor", Mix(baseSpec_, bright, amount));
}

}  // namespace game
