#include "game/run/boosters/MidasRing.h"

#include <algorithm>

#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/Objects.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/run/boosters/BoostersManager.h"
#include "game/run/boosters/MidasHandBoostManager.h"
#include "game/run/hud/CollectedCoins.h"
#include "game/save/CurrencyManager.h"

namespace game {

// Adds the coins at once. The flying coins are only an effect.
void MidasRing::Collect() {
  constexpr float higherEachTime = 0.01f, highest = 2;
  constexpr int mostThatFly = 3;
  CurrencyManager::AddCurrency(coins);
  if (const auto boosters = Expected<BoostersManager>()) boosters->NotePaid(BoostersManager::BoosterType::MidasHand);
  if (const auto hud = Expected<CollectedCoins>()) hud->CoinCollectAnimation(std::min(coins, mostThatFly));
  const Ref<MidasHandBoostManager> hand = MidasHandBoostManager::Instance();
  const int before = hand ? hand->colectedCoint++ : 0;
  SagaMapSoundManager::Play(SagaMapSoundEffectType::CoinCollect,
                            std::min(1 + higherEachTime * static_cast<float>(before), highest));
  if (effect) effect->Play();
  Show(look, false);
  CallAfter(this, Seconds(0.5), [this] { Object().Destroy(); });
}

}  // namespace game
