#include "game/island/VortelMaster.h"

#include "base/Log.h"
#include "base/Text.h"
#include "engine/platform/ForegroundSeconds.h"
#include "engine/tween/Tween.h"
#include "game/common/config/Config.h"
#include "game/common/config/MasterConfigs.h"
#include "game/island/buildings/VortelBase.h"
#include "game/island/fights/PanelTimelineController.h"
#include "game/island/fights/RaidController.h"
#include "game/island/panels/PanelCollectionEventSagaPopupController.h"
#include "game/island/panels/PanelMenuController.h"
#include "game/island/rounds/GameCamera.h"
#include "game/island/rounds/VortelMasterCore.h"
#include "game/parts/analytics/Analytics.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islandcommands/GSUIEventHandler.h"
#include "game/parts/islandcommands/GSUITutorialHandler.h"
#include "game/parts/islandcommands/RewardCounter.h"
#include "game/parts/islanddata/OwedRound.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/islanddata/RaidData.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"

namespace game {

namespace {
constexpr float slideSeconds = 0.3f;
constexpr double untilCovered = 0.5, untilIntroduced = 0.2;  // the clouds need this to cover the screen

PlayerInfo& Info() { return PlayerInfo::Instance(); }

void Send(const char* channel, const char* action, const std::string& parameter = "") {
  GSEvents::Tower().TriggerEvent(channel, action, parameter);
}
void Teach(const std::string& step) { Send("TUTORIAL", "PLAY", step); }
void ShowMode(const std::string& mode) { Send("UI", "SET_DATA_TO", "PanelMenu|MODE|" + mode); }
void SetInGame(bool is) { Send("UI", "SET_DATA_TO", is ? "PanelStart|IS_INGAME|true" : "PanelStart|IS_INGAME|false"); }

// Shop, start panel and island are side by side. `start`: slot of the start panel; 0 is on the screen, -1 left of it.
void SlidePanels(int start, float time) {
  Send("UI", "SET_DATA_TO", Format("PanelShop|MOVE|{}|{}", start - 1, time));
  Send("UI", "SET_DATA_TO", Format("PanelStart|MOVE|{}|{}", start, time));
  Send("UI", "SET_DATA_TO", Format("PanelBase|MOVE|{}|{}", start + 1, time));
}

void ShowClouds() {
  Send("UI", "FRONT_BLOCKER", "SHOW");  // blocks touches on the old screen
  CallAfter(Info(), RealSeconds(untilCovered), [] { Send("UI", "FRONT_BLOCKER", "HIDE"); });
  Send("UI", "OPEN", "PanelCloud");
  Send("SOUND", "PLAY_SFX", "CLOUDS_SHOW");
}
}  // namespace

// ---- lifecycle ----

void VortelMaster::OnEnabled() {
  SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  event.OnEventStarted.Add(this, &VortelMaster::OnSymbolEventStarted);
  event.OnEventStepCompleted.Add(this, &VortelMaster::OnSymbolEventStep);
  event.OnEventEnded.Add(this, &VortelMaster::OnSymbolEventEnded);
  StopRoutines();  // routines continue while only the component is disabled
  StartRoutine(CountSeconds());
  StartRoutine(EndSymbolEvents());
}

void VortelMaster::OnDisabled() {
  Send("SYSTEM", "BANNER", "false");
  SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  event.OnEventStarted.Remove(this, &VortelMaster::OnSymbolEventStarted);
  event.OnEventStepCompleted.Remove(this, &VortelMaster::OnSymbolEventStep);
  event.OnEventEnded.Remove(this, &VortelMaster::OnSymbolEventEnded);
}

void VortelMaster::OnStart() {
  LogInfo("Second mode: island {}, {} cash, {} energy, with the tables {} and {}", Info().currentTowerLevel + 1,
          Info().cashResource.amount, Info().energyResource.amount, Info().economy().name, Info().raidData().name);
  for (const char* kind : {"CASH", "STAR", "ENERGY", "TOKEN", "SHIELD"}) Info().StartResourceAnimation(kind);
  for (const char* panel : {"PanelShop", "PanelStart", "PanelBase", "PanelMenu"}) Send("UI", "OPEN", panel);
  Send("SOUND", "PLAY_BGM", "MUSIC|0");
  Info().SetIsAutoPlayRequested(false);
  Info().betMultiplier.UpdateActualMultiplier();
  core->Reset();
  SlidePanels(0, 0);  // without an animation
  SetMode("lobby", slideSeconds);
  Send("UI", "FRONT_BLOCKER", "SHOW");  // no round may begin before an interrupted lesson
  CallAfter(this, RealSeconds(0.3), [this] {
    Send("UI", "FRONT_BLOCKER", "HIDE");
    ResumeTutorial();
  });
}

Routine VortelMaster::CountSeconds() {
  for (;;) {
    Info().UpdateTimer();
    co_await ForegroundSeconds(1);
  }
}

Routine VortelMaster::EndSymbolEvents() {
  SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  for (;; co_await NextFrame()) {
    const bool mayEnd = event.IsShouldEventEnd && event.IsUnlocked && currentSubMenu == "lobby" && userId_.empty();
    if (!mayEnd || First<PanelTimelineController>()) continue;  // the next event waits until the timeline is closed
    if (Config<VortelMasterConfig>().IsSymbolEventEnabled) event.TriggerNextEvent();
  }
}

void VortelMaster::OnSymbolEventStarted() {
  Analytics::SymbolEventStarted();
  isNewSymbolEventStarting_ = true;
  if (currentSubMenu == "lobby" && !leavingLobby_.IsPlaying()) CheckStartPopups();
}

void VortelMaster::OnSymbolEventStep(int step) { Analytics::SymbolEventStepCompleted(step); }
void VortelMaster::OnSymbolEventEnded() { Analytics::SymbolEventEnded(); }

// ---- screens ----

void VortelMaster::SetMode(const std::string& key, float time) {
  const bool isResumed = key == "ingame_resume" || key == "ingame_resume_steal";
  if (isResumed && !userId_.empty()) return ResumeFromRevenge(time);
  const std::string mode = isResumed ? "ingame" : key;
  if (mode == currentSubMenu) return mode == "lobby" ? Play() : void();
  const bool isInRound =
      currentSubMenu.starts_with("ingame") || currentSubMenu == "attack" || currentSubMenu == "steal";
  const bool mustWait =
      (key == "build" && (isInRound || !userId_.empty())) || (key == "shop" && isInRound && core->IsRunning());
  if (mustWait) return void(wantedMode_ = key);
  if (currentSubMenu == "lobby") StayInLobby();
  currentSubMenu = mode;
  if (isResumed) return ResumeFromRival(time, key == "ingame_resume_steal");
  if (key == "lobby") return ShowLobby(time);
  if (key == "ingame") return ShowRound(time);
  if (key == "shop") return ShowShop(time);
  if (key == "build") return ShowBuild(time);
  const bool isFight = key == "attack" || key == "steal";
  if (isFight && OwedRound::Load().from != key) {
    OwedRound{.from = key, .bet = Info().betMultiplier.GetActualMultiplier()}.Save();
  }
  if (key == "attack") return ShowAttack();
  if (key == "steal") return ShowSteal();
  if (key == "ingame_resume_symbol_collect") return ResumeFromSymbols(time);
  LogWarning("{} does not know the mode {}", LogName(), key);
}

void VortelMaster::ShowLobby(float time) {
  if (const auto lessons = First<GSUITutorialHandler>()) lessons->ResumeTip();
  TeachInLobby();
  ShowMode(currentSubMenu);
  core->SetPositionX(GameCamera::TowerX, time);
  core->Pause(false);
  base->Pause(true);
  if (First<RewardCounter>()) {  // shows the reward first
    LeaveLobbyAfter(RewardCounter::SecondsFor(Info().betMultiplier.GetActualMultiplier()));
  } else if (!wantedMode_.empty()) {
    LeaveLobbyAfter(slideSeconds);
  } else {
    CheckStartPopups();  // may pause the ball again
  }
  Send("SYSTEM", "BANNER", "false");
  SlidePanels(0, time);
  SetInGame(false);
  Send("UI", "SHOW_MULTIPLIER", "hide");
  const PlayerInfo& player = Info();
  if (!player.IsAutoplayEnabled) return;
  const bool canFollow =
      player.stealTutorial == "DONE" && (player.currentTowerLevel > 0 || player.fixedRewardCount >= 7);
  if (canFollow && player.autoPlayTutorial.empty() && !IsOwedRoundComing()) Teach("autoPlayAuto");
  Send("UI", "SET_DATA_TO", player.autoPlayTutorial.empty() ? "PanelStart|AUTOPLAY_HIDE" : "PanelStart|AUTOPLAY_SHOW");
}

// Opens the screen `wantedMode_` or pending news after this time, unless StayInLobby is called before.
void VortelMaster::LeaveLobbyAfter(double seconds) {
  leavingLobby_.Stop();
  leavingLobby_ = CallAfter(this, RealSeconds(seconds), [this] {
    const std::string wanted = std::exchange(wantedMode_, "");
    !wanted.empty() && !GSUITutorialHandler::TakesTouches() ? SetMode(wanted, slideSeconds) : CheckStartPopups();
  });
}

// Cancels the step that LeaveLobbyAfter has scheduled. Call when the player does something else.
void VortelMaster::StayInLobby() {
  leavingLobby_.Stop();
  wantedMode_.clear();
}

void VortelMaster::ShowRound(float time) {
  Send("UI", "SHOW_MULTIPLIER", "true");
  ShowMode(currentSubMenu);
  Send("SYSTEM", "BANNER", "true");
  SlidePanels(0, time);
  SetInGame(true);
}

void VortelMaster::ShowShop(float time) {
  GSUIEventHandler::ClearTheWay();
  ShowMode(currentSubMenu);
  core->SetPositionX(GameCamera::ShopX, time);
  core->Pause(true);
  base->Pause(true);
  Send("SYSTEM", "BANNER", "false");
  SlidePanels(1, time);
  SetInGame(false);
}

void VortelMaster::ShowBuild(float time) {
  GSUIEventHandler::ClearTheWay();
  ShowMode(currentSubMenu);
  core->Reset();
  core->SetPositionX(GameCamera::BaseX, time);
  core->Pause(true);
  base->Pause(false);
  base->ShowBase();
  Send("SYSTEM", "BANNER", "false");
  SlidePanels(-1, time);
  SetInGame(false);
}

// ---- a round ----

void VortelMaster::Play() {
  const bool isPaid = currentSubMenu == "ingame" && core->IsRunning();
  if (isPaid || ShowsNews()) return;
  PlayerInfo& player = Info();
  if (!player.ConsumeEnergy(player.betMultiplier.GetMultiplier())) return SetMode("shop", slideSeconds);
  Analytics::EnergyTransactionEvent(-player.betMultiplier.GetActualMultiplier(), TransactionPlacementID::LOBBY);
  if (currentSubMenu != "lobby") ShowRun(slideSeconds);  // if called from the shop or the island
  Send("CORE", "MODE", "ingame");
  core->Play();
}

void VortelMaster::Pause(bool val) {
  if (currentSubMenu == "ingame" || currentSubMenu == "lobby") core->Pause(val);
}
void VortelMaster::Resume() { core->Resume(); }
void VortelMaster::Reset() { core->Reset(); }
void VortelMaster::ResetLost() { core->ResetLost(); }
void VortelMaster::ResetPosition() { core->ResetPosition(); }
void VortelMaster::ToggleAutoPlay(bool val) { core->ToggleAutoPlay(val); }

void VortelMaster::AfterIS(bool, const std::string& key) {
  if (key == "AFTER_LUCK_DISK") core->ProcessFinish();
  if (key == "CORE_FAIL") core->ResetLostAfterIS();
}

void VortelMaster::SetValue(const std::string& from, int value, int valueMultiplier) {
  if (from != "steal") return;
  stealAmountActual_ = value;
  stealAmount_ = valueMultiplier;
}

// ---- rivals ----

void VortelMaster::ShowAttack() {
  ShowClouds();
  CallAfter(this, RealSeconds(untilIntroduced), [] { Send("SOUND", "PLAY_SFX", "ATTACK_INTRO"); });
  CallAfter(this, RealSeconds(untilCovered), [this] {
    const std::string step = Info().attackTutorial;
    if (step == "attack_1") Teach("attack_2");
    if (step == "attack_5") Teach("attack_6");
    ShowMode(currentSubMenu);
    base->SetCameraTarget();
    ShowRival(false);
  });
  Send("UI", "OPEN", "PanelAttack");
}

void VortelMaster::ShowSteal() {
  Send("UI", "OPEN", "PanelSteal");
  Send("UI", "BRING_FRONT", "PanelMenu");
  ShowClouds();
  CallAfter(this, RealSeconds(untilIntroduced), [] { Send("SOUND", "PLAY_SFX", "STEAL_INTRO"); });
  CallAfter(this, RealSeconds(untilCovered), [this] {
    if (Info().stealTutorial == "steal_2") Teach("steal_3");
    ShowMode(currentSubMenu);
    ShowRival(false);
    base->PutShotAway();
  });
  Send("UI", "OPEN", "PanelOpponent");
}

void VortelMaster::ShowRival(bool isRevenge) {
  Send("SYSTEM", "BANNER", "false");
  SlidePanels(-2, 0);
  core->SetPositionX(GameCamera::BaseX, 0);
  core->Pause(true);
  base->Pause(false);
  base->ShowEnemy(isRevenge);
}

void VortelMaster::ShowRun(float time) {
  core->SetPositionX(GameCamera::TowerX, time);
  core->SetCameraTarget();
  core->Pause(false);
  base->Pause(true);
}

void VortelMaster::ResumeFromRival(float time, bool isSteal) {
  ShowClouds();
  CallAfter(this, RealSeconds(untilCovered), [this, time, isSteal] {
    if (Info().attackTutorial == "attack_2") Teach("attack_3");
    ShowMode(currentSubMenu);
    for (const char* panel : {"PanelAttack", "PanelSteal", "PanelOpponent"}) Send("UI", "CLOSE", panel);
    ShowRun(time);
    Send("SYSTEM", "BANNER", "true");
    SlidePanels(0, time);
    SetInGame(true);
    isSteal ? core->OnStealDone(stealAmountActual_, stealAmount_) : core->OnAttackDone(base->GetLastAttackReward());
  });
}

void VortelMaster::ResumeFromSymbols(float time) {
  ShowMode(currentSubMenu);
  ShowRun(time);
  Send("SYSTEM", "BANNER", "true");
  SetInGame(true);
  core->ProcessFinishSymbol();
}

// ---- revenge ----

void VortelMaster::Revenge(const std::string& name) {
  Send("UI", "CLOSE", "PanelTimeline");
  Info().betMultiplier.SetActualMultiplier(1);  // does not change the selected bet
  userId_ = name;
  OwedRound{.from = "revenge", .rival = name}.Save();
  ShowClouds();
  CallAfter(this, RealSeconds(untilIntroduced), [] { Send("SOUND", "PLAY_SFX", "ATTACK_INTRO"); });
  CallAfter(this, RealSeconds(untilCovered), [this] {
    ShowMode("attack");
    base->SetCameraTarget();
    ShowRival(true);
  });
  Send("UI", "OPEN_WITH", "PanelAttack|" + userId_);
}

void VortelMaster::ResumeFromRevenge(float time) {
  Info().betMultiplier.UpdateActualMultiplier();
  currentSubMenu = "lobby";  // the timeline may have been opened over the island
  ShowClouds();
  CallAfter(this, RealSeconds(untilCovered), [this, time] {
    ShowMode("lobby");
    Send("UI", "CLOSE", "PanelAttack");
    ShowRun(time);
    SlidePanels(0, time);
    SetInGame(false);
    Send("UI", "OPEN_WITH", "PanelTimeline|" + userId_);
    userId_.clear();
  });
}

// ---- automatic popups ----

static bool IsNewsOpen() {
  return First<PanelTimelineController>() || First<PanelCollectionEventSagaPopupController>();
}
bool VortelMaster::ShowsNews() {
  if (!leavingLobby_.IsPlaying()) return false;
  StayInLobby();
  CheckStartPopups();
  return IsNewsOpen();
}

bool VortelMaster::IsAtRest() const { return currentSubMenu == "lobby" && userId_.empty() && !IsNewsOpen(); }

void VortelMaster::CheckStartPopups() {
  const PlayerInfo& player = Info();
  const Ref<PanelTimelineController> timeline = First<PanelTimelineController>();
  const bool isLearning =
      !player.HasLearnedToFight() || player.betTutorial != "bet" || player.autoPlayTutorial != "autoPlay";
  const bool isBusy =
      player.IsAutoPlayRequested || !userId_.empty() || (timeline && timeline->IsDuringRV()) || base->IsCelebrating();
  const bool isLeaving = !First<PanelMenuController>();  // all panels are closed on the way to the map
  if (isLearning || isBusy || isLeaving || IsOwedRoundComing() || GSUITutorialHandler::TakesTouches()) return;

  SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  const bool isNew = isNewSymbolEventStarting_ || !event.IsNewEventPresented;
  const auto checkRaid = [raids = raidController] { raids->CheckRaid(First<PanelTimelineController>() != nullptr); };
  if (!isNew || !event.IsUnlocked || !Config<VortelMasterConfig>().IsSymbolEventEnabled) return checkRaid();
  event.IsNewEventPresented = true;
  event.SaveData(false);
  Send("UI", "OPEN", "PanelCollectionEventSagaPopup");
  isNewSymbolEventStarting_ = false;
  if (const auto popup = First<PanelCollectionEventSagaPopupController>()) {
    popup->AddOnCloseOneTimeCallback(checkRaid);
  }
}

bool VortelMaster::IsOwedRoundComing() const { return !isResumeChecked_ && !OwedRound::Load().from.empty(); }

// Continues a round whose reward was not paid before the program ended.
void VortelMaster::ResumeOwedRound() {
  const OwedRound owed = OwedRound::Load();
  if (owed.from.empty() || currentSubMenu != "lobby") return;
  if (owed.from == "revenge" && !owed.isDrawn) return Revenge(owed.rival);
  Info().betMultiplier.SetActualMultiplier(owed.bet);
  if (owed.from == "fall") {
    SetMode("ingame", slideSeconds);
    return core->PlayFall(owed);
  }
  if (owed.from != "luck" && !owed.isDrawn) return Send("CORE", "MODE", owed.from);
  if (owed.from == "luck") SetMode("ingame", 0);
  core->PayOwed(owed);
  if (owed.from != "luck") LeaveLobbyAfter(RewardCounter::SecondsFor(owed.bet));
}

// ---- lessons ----

void VortelMaster::TeachInLobby() {
  const PlayerInfo& player = Info();
  const std::string attack = player.attackTutorial, steal = player.stealTutorial;
  if (attack == "attack_4") return Teach("attack_5");
  if (steal == "steal_1") return Teach("steal_2");
  if (steal == "steal_6") return isResumeChecked_ ? Teach("steal_7") : void();
  if (attack == "DONE" && steal.empty()) return isResumeChecked_ ? Teach("steal_0") : void();
  const bool hasTokens = player.tokenResource.amount > 0 && !player.IsAutoplayEnabled;
  if (steal == "DONE" && player.autoPlayTutorial.empty() && hasTokens && !IsOwedRoundComing()) Teach("autoPlay");
}

// Continues the lesson on the matching screen.
void VortelMaster::ResumeTutorial() {
  isResumeChecked_ = true;
  PlayerInfo& player = Info();
  if (player.HasLearnedToFight()) return ResumeOwedRound();
  const OwedRound owed = OwedRound::Load();
  OwedRound::Settle();                                                // the lesson gives the reward again
  if (player.attackTutorial != "DONE") return ResumeAttackLessons();  // LoadData has restored the energy
  if (owed.from == "fall") {
    player.energyResource.Add(owed.bet);
    player.energyResource.UpdateVisibleAmount(owed.bet);
  }
  ResumeStealLessons(owed.from == "steal");
}

void VortelMaster::ResumeAttackLessons() {
  std::string& step = Info().attackTutorial;
  if (step.empty()) step = "core_0";
  if (step == "core_2") step = "tower_0";
  if (step == "attack_4") step = "attack_5";
  if (step == "attack_2") step = "attack_1";
  const bool isBeforeAttack = step == "attack_1" || step == "attack_6";
  if (step == "attack_6") step = "attack_5";
  isBeforeAttack ? Send("CORE", "MODE", "attack") : Teach(step);
}

void VortelMaster::ResumeStealLessons(bool isStealOwed) {
  PlayerInfo& player = Info();
  std::string& step = player.stealTutorial;
  if (step.empty()) step = "steal_0";
  if (step == "steal_1") step = "steal_2";
  if (step == "steal_6" && !isStealOwed) {
    player.IncreaseFixedRewardCount();  // the lesson's cash was paid, so its round is finished
    step = "steal_7";
  }
  if (step == "steal_3" || step == "steal_4" || step == "steal_5" || step == "steal_6") {
    step = "steal_2";
    return Send("CORE", "MODE", "steal");
  }
  if (step == "steal_8") step = "steal_7";
  Teach(step);
}

}  // namespace game
