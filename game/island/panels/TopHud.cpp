/*
 * Shows cash and stars at the top of the screen and adapts the surrounding buttons to the current
 * layout. The counters follow the player's data while the object is enabled. SetLayout picks a
 * state for each part, and the symbol event adds a second condition: its bar needs a running
 * event, and the navigation button needs one that is still to come. The shield icons listen to
 * their own resource.
 */
#include "game/island/panels/TopHud.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/Config.h"
#include "game/common/config/MasterConfigs.h"
#include "game/island/panels/EventCollectionBar.h"
#include "game/island/panels/EventNavButton.h"
#include "game/parts/islandcommands/ObjectActivator.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"
#include "game/parts/texts/Formatter.h"

namespace game {

void TopHud::OnEnabled() {
  PlayerInfo& player = PlayerInfo::Instance();
  player.cashResource.OnVisibleChange.Add(this, &TopHud::OnCashChange);
  player.starResource.OnVisibleChange.Add(this, &TopHud::OnStarChange);
  // The event can start while this is on screen; the bar is then set up without a change of
  // layout.
  SymbolCollectionEvent::Instance().OnEventStarted.Add(this, &TopHud::SetupCollectionBar);
  SetupCollectionBar();
  OnCashChange(player.cashResource.amount);
  OnStarChange(player.starResource.amount);
}

void TopHud::OnDisabled() {
  PlayerInfo& player = PlayerInfo::Instance();
  player.cashResource.OnVisibleChange.Remove(this, &TopHud::OnCashChange);
  player.starResource.OnVisibleChange.Remove(this, &TopHud::OnStarChange);
  SymbolCollectionEvent::Instance().OnEventStarted.Remove(this, &TopHud::SetupCollectionBar);
}

void TopHud::OnCashChange(int amount) { txtCoin->SetText(Formatter::FormatNumber(amount)); }
void TopHud::OnStarChange(int amount) { txtStar->SetText(Format("{}", amount)); }

void TopHud::SetLayout(const std::string& key) {
  // A key that belongs to no layout leaves the present one in place.
  if (const auto layout = MasterLayoutOf(key)) SetLayout(*layout);
}

void TopHud::SetLayout(Layout layout) {
  // Kept because SetupCollectionBar can run much later, when the event starts, and must know the
  // layout then.
  currentLayout_ = layout;
  const bool isLobby = layout == Layout::Lobby, isAttack = layout == Layout::Attack;
  const bool isRun = layout == Layout::InGame;
  // In the InGame layout, for example, cash and the two buttons take "ingame", the stars stay
  // "normal", the bar is seen but ignores touches, and the navigation button is hidden.
  cash->SetState(isRun || isAttack ? "ingame" : "normal");
  for (const auto& button : {btnMap, btnHistory}) button->SetState(isLobby ? "normal" : "ingame");
  for (const auto& part : {star, shield, btnSetting}) part->SetState(isAttack ? "hide" : "normal");
  SetCollectionBar(isLobby || isRun ? "normal" : "hide");
  collectionBar->SetTakesTouches(isLobby);  // in a round, a swipe over the bar turns the tower
  SetNavButton(isLobby ? "normal" : "hide");
}

// ---- symbol event ----

static bool HasSymbolEvent() {
  return SymbolCollectionEvent::Instance().IsUnlocked && Config<VortelMasterConfig>().IsSymbolEventEnabled;
}

void TopHud::SetupCollectionBar() {
  collectionBar->Object().SetActive(HasSymbolEvent());
  // Init runs only with an event. Without one the bar's object is inactive, and SetCollectionBar
  // leaves its state alone.
  if (HasSymbolEvent()) collectionBar->Init(true);
  SetCollectionBar(currentLayout_ == Layout::Lobby || currentLayout_ == Layout::InGame ? "normal" : "hide");
}

void TopHud::SetCollectionBar(const std::string& state) {
  if (HasSymbolEvent()) collectionBar->Get<ObjectActivator>()->SetState(state);
}

void TopHud::SetNavButton(const std::string& state) {
  const PlayerInfo& player = PlayerInfo::Instance();
  const bool hasLearned = player.HasLearnedToFight() && player.autoPlayTutorial == "autoPlay";
  const bool isComing =
      Config<VortelMasterConfig>().IsSymbolEventEnabled && !SymbolCollectionEvent::Instance().IsUnlocked;
  // `isComing` requires a locked event and HasSymbolEvent an unlocked one, so the conditions for
  // this button and for the bar exclude each other.
  const bool isSeen = hasLearned && isComing && !player.IsAutoPlayRequested;
  // `state` is only a request: unless all conditions hold, the button is hidden in every layout.
  navButton->Get<ObjectActivator>()->SetState(isSeen ? state : "hide");
}

// ---- shields ----

void Shield::OnEnabled() {
  Resource& resource = PlayerInfo::Instance().shieldResource;
  resource.OnVisibleChange.Add(this, &Shield::OnShieldChanged);
  OnShieldChanged(resource.amount);
}
void Shield::OnDisabled() {
  PlayerInfo::Instance().shieldResource.OnVisibleChange.Remove(this, &Shield::OnShieldChanged);
}
void Shield::OnShieldChanged(int amount) {
  // A negative amount changes nothing, so the icons keep their last look.
  if (amount < 0) return;
  for (std::size_t i = 0; i < shields.size(); ++i) {
    // With an amount of 2 and three icons, the first two are opaque and the third gets the alpha
    // `missing`. An amount above the number of icons makes all of them opaque.
    shields[i]->SetColor(Color::White.WithAlpha(static_cast<int>(i) < amount ? 1 : missing));
  }
}

}  // namespace game
