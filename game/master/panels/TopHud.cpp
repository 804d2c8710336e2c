#include "game/master/panels/TopHud.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/config/Config.h"
#include "game/config/MetaConfigs.h"
#include "game/master/data/PlayerInfo.h"
#include "game/master/data/SymbolCollectionEvent.h"
#include "game/master/panels/EventCollectionBar.h"
#include "game/master/panels/EventNavButton.h"
#include "game/master/ui/Formatter.h"
#include "game/master/ui/ObjectActivator.h"

namespace game {

void TopHud::OnEnabled() {
  PlayerInfo& player = PlayerInfo::Instance();
  player.cashResource.OnVisibleChange.Add(this, &TopHud::OnCashChange);
  player.starResource.OnVisibleChange.Add(this, &TopHud::OnStarChange);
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

void TopHud::OnCashChange(int amount) { _txtCoin->SetText(Formatter::FormatNumber(amount)); }
void TopHud::OnStarChange(int amount) { _txtStar->SetText(Format("{}", amount)); }

void TopHud::SetLayout(const std::string& key) {
  if (const auto layout = MasterLayoutOf(key)) SetLayout(*layout);
}

void TopHud::SetLayout(Layout layout) {
  _currentLayout = layout;
  const bool isLobby = layout == Layout::Lobby, isAttack = layout == Layout::Attack;
  const bool isRun = layout == Layout::InGame;
  _cash->SetState(isRun || isAttack ? "ingame" : "normal");
  for (const auto& button : {_btnMap, _btnHistory}) button->SetState(isLobby ? "normal" : "ingame");
  for (const auto& part : {_star, _shield, _btnSetting}) part->SetState(isAttack ? "hide" : "normal");
  SetCollectionBar(isLobby || isRun ? "normal" : "hide");
  SetNavButton(isLobby ? "normal" : "hide");
}

// ---- the symbol event ----

static bool HasSymbolEvent() {
  return SymbolCollectionEvent::Instance().IsUnlocked && Config<VortelMasterConfig>().IsSymbolEventEnabled;
}

void TopHud::SetupCollectionBar() {
  _collectionBar->Object().SetActive(HasSymbolEvent());
  if (HasSymbolEvent()) _collectionBar->Init();
  SetCollectionBar(_currentLayout == Layout::Lobby || _currentLayout == Layout::InGame ? "normal" : "hide");
}

void TopHud::SetCollectionBar(const std::string& state) {
  if (HasSymbolEvent()) _collectionBar->Get<ObjectActivator>()->SetState(state);
}

void TopHud::SetNavButton(const std::string& state) {
  const PlayerInfo& player = PlayerInfo::Instance();
  const bool hasLearned =
      player.attackTutorial == "DONE" && player.stealTutorial == "DONE" && player.autoPlayTutorial == "autoPlay";
  const bool isComing =
      Config<VortelMasterConfig>().IsSymbolEventEnabled && !SymbolCollectionEvent::Instance().IsUnlocked;
  const bool isSeen = hasLearned && isComing && !player.IsAutoPlayRequested;
  _navButton->Get<ObjectActivator>()->SetState(isSeen ? state : "hide");
}

// ---- shields ----

void Shield::OnEnabled() {
  Resource& shields = PlayerInfo::Instance().shieldResource;
  shields.OnVisibleChange.Add(this, &Shield::OnShieldChanged);
  OnShieldChanged(shields.amount);
}
void Shield::OnDisabled() {
  PlayerInfo::Instance().shieldResource.OnVisibleChange.Remove(this, &Shield::OnShieldChanged);
}
void Shield::OnShieldChanged(int amount) {
  if (amount < 0) return;
  for (std::size_t i = 0; i < _shields.size(); ++i) {
    _shields[i]->SetColor(Color::White.WithAlpha(static_cast<int>(i) < amount ? 1 : 0.25f));
  }
}

}  // namespace game
