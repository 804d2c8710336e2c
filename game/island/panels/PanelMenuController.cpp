#include "game/island/panels/PanelMenuController.h"

#include "base/Log.h"
#include "engine/input/Input.h"
#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "game/island/fights/BotProfiles.h"
#include "game/island/panels/BottomBar.h"
#include "game/island/panels/EventCollectionBar.h"
#include "game/island/panels/RaidNotificationPopup.h"
#include "game/island/panels/TopHud.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islandcommands/GSUITutorialHandler.h"
#include "game/parts/islandcommands/ObjectActivator.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"
#include "game/parts/widgets/TapGuard.h"

namespace game {

void PanelMenuController::OnCreated() {
  damagedRaidNotificationPopup->OnFrameClick.Add(this, [] {
    if (!PlayerInfo::Instance().IsAutoPlayRequested) Send("CORE", "MODE", "build");
  });
}
void PanelMenuController::OnEnabled() {
  PlayerInfo::Instance().OnTowerInfoChanged.Add(this, &PanelMenuController::OnTowerInfoChanged);
  OnTowerInfoChanged();
}
void PanelMenuController::OnDisabled() {
  PlayerInfo::Instance().OnTowerInfoChanged.Remove(this, &PanelMenuController::OnTowerInfoChanged);
}

void PanelMenuController::OnTowerInfoChanged() {
  Send("SYSTEM", "CHECK_REMOTE_CONFIG", "BET_MULTIPLIER_ENABLED");
  Send("SYSTEM", "CHECK_REMOTE_CONFIG", "SYMBOL_EVENT_UNLOCKED");
}

void PanelMenuController::Report(const std::string& button) const {
  Send("SYSTEM", "BUTTON_MUTED", mode_ + "|" + button + "|" + button);
}

void PanelMenuController::OnBottomButton(const std::string& wanted) {
  Report(wanted);
  Send("CORE", "MODE", wanted);
}

void PanelMenuController::OnFront() {
  const Ref<GSUITutorialHandler> lessons = First<GSUITutorialHandler>();
  if (lessons && mode_ == "lobby") lessons->ResumeTip();
  for (const Ref<ObjectActivator>& button : {topHud->btnMap, topHud->btnHistory}) {
    if (const Ref<GuardedGroup> taps = button->Get<GuardedGroup>()) taps->Guard();
  }
}

void PanelMenuController::OnBackKey() {
  const bool isInLobby = mode_ == "lobby";
  if (!isInLobby && mode_ != "shop" && mode_ != "build") return;
  Input::TakeBackPress();
  isInLobby ? Send("SYSTEM", "MAP") : Send("CORE", "MODE", "lobby");
}

void PanelMenuController::SetData(const std::vector<std::string>& arguments) {
  const std::string& what = arguments.at(0);
  if (what == "MODE") {
    if (mode_ != arguments.at(1)) HideRaids();
    mode_ = arguments.at(1);
    topHud->SetLayout(mode_);
    bottomBar->SetLayout(mode_);
  } else if (what == "BET_MULTIPLIER_ENABLED") {
    bottomBar->IsBetButtonEnables = arguments.at(1) == "true";
  } else if (what == "SYMBOL_EVENT_UNLOCKED") {
    if (arguments.at(1) == "true") SymbolCollectionEvent::Instance().Unlock();
  } else if (what == "SYMBOL_ACQUIRED") {
    CollectSymbols(arguments);
  } else if (what == "DAMAGED") {
    ShowRaid(damagedRaidNotificationPopup, arguments);
  } else if (what == "SHIELDED") {
    ShowRaid(shieldedRaidNotificationPopup, arguments);
  } else if (what == "STOLEN") {
    ShowRaid(stolenRaidNotificationPopup, arguments);
  } else if (what == "SHOW") {
    LogError("USE CORE|MODE");
  }
}

void PanelMenuController::ShowRaid(const Ref<RaidNotificationPopup>& notice,
                                   const std::vector<std::string>& arguments) {
  const BotProfiles::Profile* rival = BotProfiles::Instance().GetProfile(arguments.at(1));
  notice->SetData(rival ? rival->Picture : "", arguments.at(2), arguments.at(3), 5);
  notice->Object().SetActive(true);
}

// Call when the screen changes: the notices would cover it.
void PanelMenuController::HideRaids() {
  for (const auto& notice :
       {damagedRaidNotificationPopup, shieldedRaidNotificationPopup, stolenRaidNotificationPopup}) {
    if (notice->Object().IsActive()) notice->Close();
  }
}

// ---- symbols; arguments: number, current step, rewards of completed steps ----

void PanelMenuController::CollectSymbols(const std::vector<std::string>& arguments) {
  const int amount = GSEvents::WholeNumber(arguments.at(1)), step = GSEvents::WholeNumber(arguments.at(2));
  std::function<void()> onComplete;
  if (arguments.size() > 3) onComplete = [arguments] { OnAnimationCompleted(arguments); };
  const Ref<EventCollectionBar> bar = topHud->GetCollectionBar();
  bar->PlayParticles(amount);
  bar->CollectSymbols(amount, 0.5f, step, 0, onComplete);
}

void PanelMenuController::OnAnimationCompleted(const std::vector<std::string>& arguments) {
  std::string rewards = "PanelSymbolRewards";
  for (std::size_t i = 3; i < arguments.size(); ++i) rewards += "|" + arguments[i];
  Send("UI", "SHOW_MULTIPLIER", "hide");
  Send("UI", "OPEN", "PanelSymbolRewards");
  CallAfter(PlayerInfo::Instance(), RealSeconds(0.1), [] { Send("SOUND", "PLAY_SFX", "SYMBOL_OPEN_REWARD_PANEL"); });
  Send("UI", "SET_DATA_TO", rewards);
}

}  // namespace game
