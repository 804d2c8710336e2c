#include "game/island/panels/BottomBar.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/input/Input.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "game/island/buildings/VortelBase.h"
#include "game/island/panels/ScreenNotifier.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islandcommands/GSUITutorialHandler.h"
#include "game/parts/islandcommands/ObjectActivator.h"
#include "game/parts/islanddata/OwedRound.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/texts/LocalizationManager.h"

namespace game {

void BetButton::SetBetAmount(int multiplier) { textCurrentBet->SetText(Format("X{}", multiplier)); }

// ---- energy ----

void PlayButton::OnEnabled() {
  PlayerInfo& player = PlayerInfo::Instance();
  player.energyResource.OnVisibleChange.Add(this, &PlayButton::OnEnergyChange);
  player.OnTimeChange.Add(this, &PlayButton::OnTimeChange);
  OnTimeChange();
  OnEnergyChange(player.energyResource.amount);
}
void PlayButton::OnDisabled() {
  PlayerInfo& player = PlayerInfo::Instance();
  player.energyResource.OnVisibleChange.Remove(this, &PlayButton::OnEnergyChange);
  player.OnTimeChange.Remove(this, &PlayButton::OnTimeChange);
}

void PlayButton::OnEnergyChange(int energy) {
  const int most = PlayerInfo::Instance().energyMax;
  textCurrentEnergy->SetText(Format("{}", energy));
  textMaxEnergy->SetText(Format("/{}", most));
  if (slider) slider->SetValue(static_cast<float>(energy) / static_cast<float>(std::max(most, 1)));
}

void PlayButton::OnTimeChange() {
  PlayerInfo& player = PlayerInfo::Instance();
  const std::string time = player.GetRemainingTime();  // also adds energy that is due
  if (!textTime) return;
  const int room = player.energyMax - player.energyResource.amount;
  const std::string amount = Format("{}", std::min(player.energyFillAmount, room));
  textTime->SetText(room <= 0 ? "" : LocalizationManager::GetString("ENERGY_IN", amount, time));
}

// ---- bar ----

void BottomBar::OnStart() { SetLayout(Layout::Lobby); }

void BottomBar::OnEnabled() {
  OnBetMultiplierChange();
  PlayerInfo& player = PlayerInfo::Instance();
  player.betMultiplier.OnChange.Add(this, &BottomBar::OnBetMultiplierChange);
  player.energyResource.OnChange.Add(this, &BottomBar::OnEnergyChange);
}
void BottomBar::OnDisabled() {
  PlayerInfo& player = PlayerInfo::Instance();
  player.betMultiplier.OnChange.Remove(this, &BottomBar::OnBetMultiplierChange);
  player.energyResource.OnChange.Remove(this, &BottomBar::OnEnergyChange);
}

void BottomBar::SetLayout(const std::string& key) {
  const auto layout = MasterLayoutOf(key);
  if (!layout) return;
  SetLayout(*layout);
  screen_ = key;  // distinguishes a steal from an attack
}

void BottomBar::SetLayout(Layout layout) {
  struct Look {
    const char *screen, *bar, *play, *base, *shop, *bet;
  };
  static constexpr Look looks[] = {{"lobby", "normal", "active", "normal", "normal", "active"},
                                   {"build", "normal", "normal", "active", "normal", "normal"},
                                   {"ingame", "ingame", "ingame_p", "normal", "normal", "ingame"},
                                   {"shop", "normal", "normal", "normal", "active", "normal"},
                                   {"attack", "attack", "normal", "normal", "normal", "normal"}};
  const Look& look = looks[static_cast<int>(layout)];
  screen_ = look.screen;
  taps_.Begin({});
  taps_.Appear();
  Get<Rect>()->SetPosition({0, layout == Layout::InGame ? RoomForBanner() : 0});
  const bool isLobby = layout == Layout::Lobby;
  isPlayActive_ = layout != Layout::InGame;
  bar->SetState(look.bar);
  btnPlay->SetState(look.play);
  btnBase->SetState(look.base);
  btnShop->SetState(look.shop);
  btnBet->Get<ObjectActivator>()->SetState(isLobby && !IsBetButtonEnables ? "normal" : look.bet);
  OnBetMultiplierChange();
  if (isLobby && IsBetButtonEnables) StartRoutine(TeachBet());
}

// Waits for the celebration of a new island. Skips the lesson this time if another animation is running.
Routine BottomBar::TeachBet() {
  const Ref<VortelBase> island = First<VortelBase>();
  while (island && island->IsCelebrating()) co_await NextFrame();
  const PlayerInfo& player = PlayerInfo::Instance();
  const bool isNew = player.attackTutorial == "DONE" && !player.autoPlayTutorial.empty() && player.betTutorial.empty();
  const bool isRoundComing = player.IsAutoPlayRequested || !OwedRound::Load().from.empty();
  if (screen_ != "lobby" || !isNew || isRoundComing || GSUITutorialHandler::TakesTouches()) co_return;
  GSEvents::Tower().TriggerEvent("TUTORIAL", "PLAY", "bet");
}

// In the lobby, begins a round. Elsewhere, opens the lobby. Without energy, the first tap of a double tap opens the
// shop, and the second one must not close it.
void BottomBar::OnBtnPlay() {
  const bool isDoubleTap = screen_ == "shop" && taps_.IsHasty(Input::LastContact().pixel);
  if (!isPlayActive_ || isDoubleTap) return;
  GSEvents::Tower().TriggerEvent("SYSTEM", "BUTTON", screen_ + (screen_ == "lobby" ? "|play|ingame" : "|play|lobby"));
  GSEvents::Tower().TriggerEvent("CORE", "MODE", "lobby");
}

void BottomBar::SetMultiplierText(const std::string& text) {
  if (textBetMultiplier) textBetMultiplier->SetText(text);
}

void BottomBar::OnBetMultiplierChange() {
  PlayerInfo& player = PlayerInfo::Instance();
  BetMultiplier& bet = player.betMultiplier;
  const bool isInRound = !isPlayActive_;  // the bet of a running round does not change
  const bool isLast = isInRound ? bet.IsLastBetMultiplier() : bet.IsLastBetMultiplier(player.energyResource.amount);
  btnBet->SetBetAmount(isInRound ? bet.GetActualMultiplier() : bet.GetMultiplier());
  btnBet->Get<ObjectActivator>()->SetState(isLast ? "last" : "normal_color");
}

void BottomBar::OnBtnBet() {
  if (!isPlayActive_) return;  // the bet of a running round does not change
  GSEvents::Tower().TriggerEvent("SYSTEM", "BUTTON_MUTED", screen_ + "|bet");
  PlayerInfo& player = PlayerInfo::Instance();
  player.SetNextBetMultiplier();
  OnBetMultiplierChange();
  const bool isLast = player.betMultiplier.IsLastBetMultiplier(player.energyResource.amount);
  const std::string bet =
      isLast ? LocalizationManager::GetString("MAX") : Format("X{}", player.betMultiplier.GetMultiplier());
  screenNotifier->ShowText(LocalizationManager::GetString("ALL_REWARDS", bet));
}

}  // namespace game
