#include "scenes/run/hud/Purse.h"

#include "engine/audio/Sound.h"
#include "engine/scene/Transform.h"
#include "game/common/config/Config.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/parts/widgets/CurrencyFlyFx.h"
#include "game/parts/widgets/ResourceCounter.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;
constexpr int longerThanAny = 11;  // more digits than any balance: never abbreviates

template <class Counter>
static Picture& AddPurse(Rect& parent, const char* name, const Layout& layout, const char* sprite) {
  Label& amount = kit::AddPurse(parent, name, layout, sprite);
  GameObject& purse = amount.Place().Parent()->Object();
  Counter& counter = purse.Add<Counter>();
  counter.text = amount;
  // Abbreviates large amounts by the rules of all other displays.
  const VTL_NumberAbbreviationConfig& numbers = Config<VTL_NumberAbbreviationConfig>();
  counter.minDigits = numbers.abbreviateCoins ? numbers.coinMinDigits : longerThanAny;
  return *purse.FindBelow<Picture>();
}
Picture& AddCoinPurse(Rect& parent, const Layout& layout) {
  return AddPurse<ResourceCoin>(parent, "Coins", layout, "icons/coin");
}
Picture& AddGemPurse(Rect& parent, const Layout& layout) {
  return AddPurse<ResourceGem>(parent, "Gems", layout, "icons/gem-stone");
}

CurrencyFlyFx& AddCurrencyFly(Rect& parent) {
  GameObject& object = parent.AddPanel("Flying coins", Layout::Fill()).Object();
  CurrencyFlyFx& fly = object.Add<CurrencyFlyFx>();
  fly.audioSource = object.Add<Sound>();
  CurrencyFlyAnimationConfig& coins = fly.defaultConfig;
  coins.visual = {.texture = "sprites/coin-turning", .sheetTiles = {4, 4}};
  coins.startRotation = {-30, 30};
  coins.emitDuration = 0.25f;  // short: the player waits for the coins after every level
  coins.lifetime = {0.55f, 0.7f};
  coins.hitSound = "CoinCollect";
  coins.hitPitch = {0.98f, 1.03f};
  return fly;
}

}  // namespace scenes
