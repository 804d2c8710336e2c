/*
 * Keeps two automatic play switches, a build button and a video button in step with the player's
 * data. While the panel is enabled it listens to energy, tokens, the automatic play state and the
 * number of possible builds, and the same handlers also run once at the start to show the present
 * values. Commands from elsewhere arrive as text in SetData, which moves the panel, changes its
 * look for a round, or passes on the result of a video. Switching off from code goes through
 * SwitchOff and then OnAutoPlayToggle, so that "CORE" hears of it just as after a tap.
 */
#include "game/island/panels/PanelStartController.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "game/island/buildings/BuildNotifier.h"
#include "game/island/panels/MasterLayout.h"
#include "game/island/panels/ScreenNotifier.h"
#include "game/parts/analytics/Analytics.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islandcommands/ObjectActivator.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/widgets/Parts.h"

namespace game {

// With a bet multiplier of 5, 3 tokens are too few and 5 are enough. While the free switch is in
// use the answer is false for any number of tokens.
static bool LacksTokens() {  // true if automatic play needs more tokens for this bet
  PlayerInfo& player = PlayerInfo::Instance();
  return !player.IsAutoplayEnabled && player.tokenResource.amount < player.betMultiplier.GetMultiplier();
}

// Explains tokens, with the available and the required number.
static std::string AboutTokens() {
  PlayerInfo& player = PlayerInfo::Instance();
  return Format("{}\n{}/{} <sprite name=\"icons/admission-tickets\">",
                LocalizationManager::GetString("TUTORIAL_AUTOPLAY"), player.tokenResource.amount,
                player.betMultiplier.GetMultiplier());
}

static void SetLook(const Component& thing, const char* state) {
  if (const auto looks = thing.Get<ObjectActivator>()) looks->SetState(state);
}

void PanelStartController::OnCreated() {
  // Both switches share one handler. It ignores the reported value and asks ActiveToggle()
  // instead, since the configuration decides which switch counts.
  for (const auto& toggle : {btnAutoPlay, btnAutoPlay2}) {
    toggle->Changed.Add(this, [this](bool) { OnAutoPlayToggle(); });
  }
}

void PanelStartController::OnEnabled() {
  PlayerInfo& player = PlayerInfo::Instance();
  player.energyResource.OnChange.Add(this, &PanelStartController::OnEnergyChange);
  player.tokenResource.OnVisibleChange.Add(this, &PanelStartController::OnTokenChange);
  player.OnAutoPlayChange.Add(this, &PanelStartController::OnAutoPlayChange);
  buildNotifier->OnIndicatorChanged.Add(this, &PanelStartController::OnIndicatorChanged);
  // The subscriptions report later changes only, so these calls fill the display with the current
  // values.
  OnEnergyChange(player.energyResource.amount);
  OnTokenChange(player.tokenResource.amount);
  ShowState();
  OnIndicatorChanged(BuildNotifier::GetCurrentNotifierCount());
}

void PanelStartController::OnDisabled() {
  PlayerInfo& player = PlayerInfo::Instance();
  player.energyResource.OnChange.Remove(this, &PanelStartController::OnEnergyChange);
  player.tokenResource.OnVisibleChange.Remove(this, &PanelStartController::OnTokenChange);
  player.OnAutoPlayChange.Remove(this, &PanelStartController::OnAutoPlayChange);
  if (buildNotifier) buildNotifier->OnIndicatorChanged.Remove(this, &PanelStartController::OnIndicatorChanged);
  // A switch that is still on reports "False" through OnAutoPlayToggle, so automatic play does not
  // outlast the panel. A switch that is already off sends nothing.
  SwitchOff(btnAutoPlay);
  SwitchOff(btnAutoPlay2);
}

void PanelStartController::SetData(const std::vector<std::string>& arguments) {
  // at() throws if an argument is missing, so a command must bring all that its branch reads:
  // "MOVE" needs a slot and a time after its name. Unknown commands do nothing.
  const std::string& what = arguments.at(0);
  if (what == "RV_INGAME") {
    OnRVHammerResult(arguments.at(1) == "true");
  } else if (what == "MOVE") {
    Move(GSEvents::WholeNumber(arguments.at(1)), std::strtof(arguments.at(2).c_str(), nullptr));
  } else if (what == "IS_INGAME") {
    SetInGame(arguments.at(1) == "true");
  } else if (what == "CHECK_AUTOPLAY") {
    // Only the first switch costs tokens, and LacksTokens() is false while the second one is in
    // use, so there is no need to look at `btnAutoPlay2`.
    if (LacksTokens()) SwitchOff(btnAutoPlay);
  } else if (what == "AUTOPLAY_SHOW" || what == "AUTOPLAY_HIDE") {
    btnAutoPlay2->Object().SetActive(what == "AUTOPLAY_SHOW");
  }
}

// Moves beside the screen, or back. Automatic play stays on for attacks and steals.
void PanelStartController::Move(int slot, float seconds) {
  SlideTo(slot, seconds);
  if (slot != 0 && notifier) notifier->Hide();
  // Slots 0 and -2 leave the switch alone. Any other slot, such as 1, ends automatic play and
  // reports it.
  if (slot != 0 && slot != -2) SwitchOff(ActiveToggle());
}

void PanelStartController::SetInGame(bool isInGame) {
  // Must come before OnEnergyChange, which reads it: with 8 energy the video button shows outside
  // a round and is hidden in one.
  IsInGame = isInGame;
  const PlayerInfo& player = PlayerInfo::Instance();
  OnEnergyChange(player.energyResource.amount);
  const char* look = isInGame ? "ingame_p" : "normal";
  SetLook(*btnAutoPlay, look);
  SetLook(*btnAutoPlay2, look);
  SetLook(*btnBuild, look);
  const bool canBuild = isInGame && player.HasLearnedToFight();
  btnBuild->Object().SetActive(canBuild);
  // An active button can still be invisible: with a count of 0 its alpha is 0 and it takes no
  // taps. The count is applied again here to match the present state.
  if (canBuild) OnIndicatorChanged(BuildNotifier::GetCurrentNotifierCount());
  btnBuild->Place().SetLocalPosition({0, RoomForBanner(), 0});  // this button is only visible in rounds
  btnAutoPlay->Object().SetActive(!player.IsAutoplayEnabled);
  btnAutoPlay->SetInteractable(player.stealTutorial == "DONE");  // disabled during the first lessons
  // The container follows the configuration, while "AUTOPLAY_SHOW" and "AUTOPLAY_HIDE" change the
  // switch's own object, so neither setting overwrites the other.
  btnAutoPlayContainer->SetActive(player.IsAutoplayEnabled);
  // Comes after the look for the round, so this is the last state that `btnAutoPlay` gets;
  // `btnAutoPlay2` keeps `look`.
  SetLook(*btnAutoPlay, player.IsAutoplayEnabled ? "autoEnable" : "autoDisable");
}

// ---- display ----

void PanelStartController::OnEnergyChange(int amount) { btnRvHammer->SetActive(amount < 11 && !IsInGame); }
void PanelStartController::OnTokenChange(int amount) {
  textAutoPlay->SetText(Format("{}", amount));
  if (tokenBadge) tokenBadge->SetActive(amount > 0);
}
void PanelStartController::OnAutoPlayChange(bool isOn) {
  // Must precede ShowState, which takes its "ON" or "OFF" from the switch and not from `isOn`.
  ActiveToggle()->SetOn(isOn);
  ShowState();
}
void PanelStartController::ShowState() {
  const std::string text = LocalizationManager::GetString(ActiveToggle()->IsOn() ? "ON" : "OFF");
  for (const auto& label : {textAutoPlayLabel, textAutoPlayLabel2}) SetText(label, text);
}
void PanelStartController::OnIndicatorChanged(int count) {
  btnBuild->SetAlpha(count >= 1 ? 1 : 0);
  btnBuild->SetInteractable(count >= 1);
}

// ---- automatic play ----

Ref<Toggle> PanelStartController::ActiveToggle() const {
  return PlayerInfo::Instance().IsAutoplayEnabled ? btnAutoPlay2 : btnAutoPlay;
}

void PanelStartController::SwitchOff(const Ref<Toggle>& toggle) {
  // Without this check, each call for a switch that is off would send another "TOGGLE_AUTOPLAY".
  if (!toggle || !toggle->IsOn()) return;
  toggle->SetOn(false);
  OnAutoPlayToggle();
}

void PanelStartController::OnAutoPlayToggle() {
  // With 3 tokens and a multiplier of 5, a tap turns the switch on and leads here. SwitchOff turns
  // it off and calls this method once more; now IsOn() is false, so the second pass goes on and
  // sends "False".
  if (LacksTokens() && btnAutoPlay->IsOn()) {
    if (notifier) notifier->ShowText(AboutTokens(), 1.6f);
    return SwitchOff(btnAutoPlay);
  }
  ShowState();
  Send("CORE", "TOGGLE_AUTOPLAY", ActiveToggle()->IsOn() ? "True" : "False");
}

void PanelStartController::OnBuildButton() { SwitchOff(ActiveToggle()); }

// ---- energy for a video ----

void PanelStartController::OnRVHammer() {
  // The fields after the first one describe where the answer goes: it comes back to SetData as
  // "RV_INGAME", with "true" as the next argument if the video was watched.
  Send("SYSTEM", "AD_RV", "BatteryMainScreenRV|UI|SET_DATA_TO|PanelStart|RV_INGAME");
}

void PanelStartController::OnRVHammerResult(bool isWatched) {
  if (!isWatched) return;
  const Vec2 middle = btnRvHammer->Get<Rect>()->Center();
  // The item starts at the centre of the video button. The amount 5 also stands in the "ADD"
  // command and in the analytics call below, and the three must agree.
  Send("UI", "COLLECT_ITEM", Format("ENERGY|5|{};{};0|true|true|false", middle.x, middle.y));
  Send("SYSTEM", "ADD", "ENERGY|5");
  PlayerInfo::Instance().SaveData(true);  // during the first lessons, each program start loads the snapshot
  Analytics::EnergyTransactionEvent(5, TransactionPlacementID::LOBBY_RV);
}

}  // namespace game
