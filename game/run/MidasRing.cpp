/*
 * Pays the coins of a collected ring, then plays the effects, hides the model and destroys the
 * object half a second later.
 */
#include "game/run/MidasRing.h"

#include <algorithm>

#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "game/kits/collections/Objects.h"
#include "game/meta/rewards/skins/CasualUIManager.h"
#include "game/run/MidasHandBoostManager.h"
#include "game/save/CurrencyManager.h"
#include "game/sound/SagaMapSoundManager.h"

namespace game {

// Adds the coins at once. The flying coins are only an effect.
void MidasRing::Collect() {
  constexpr float higherEachTime = 0.01f, highest = 2;
  constexpr int mostThatFly = 3;
  CurrencyManager::AddCurrency(coins);
  if (const auto hud = CasualUIManager::Instance()) hud->CoinCollectAnimation(std::min(coins, mostThatFly));
  const Ref<MidasHandBoostManager> hand = MidasHandBoostManager::Instance();
  // Counts rings, not coins: it grows by one whatever the ring pays.
  const int before = hand ? hand->colectedCoint++ : 0;
  // Grows by 0.01 with each earlier ring: 1 for the first, 1.5 for the 51st, and 2 from the 101st
  // on. Without a manager it stays 1.
  SagaMapSoundManager::Play(SagaMapSoundEffectType::CoinCollect,
                            std::min(1 + higherEachTime * static_cast<float>(before), highest));
  if (effect) effect->Play();
  Show(look, false);
  CallAfter(this, Seconds(0.5), [this] { Object().Destroy(); });
}

}  // namespace game
