#include "debugger/CheatsManager.h"

#include <algorithm>
#include <utility>

#include "debugger/DebugCommands.h"
#include "debugger/DebuggerCanvas.h"
#include "debugger/FrameRateCounter.h"
#include "debugger/HidePanel.h"
#include "debugger/Screen.h"
#include "debugger/ScreenShotMaker.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/KeepFirst.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/run/ball/mc.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "game/save/CurrencyManager.h"

namespace debugger {

int CheatsManager::GetCurrentLevel() { return PlayerPrefsKeys::VORTEL_CURRENT_LEVEL; }

void CheatsManager::SetLevel(int level) {
  level = std::max(level, 0);
  PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Set(level);
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, level);
}
void CheatsManager::AddLevel(int amount) { SetLevel(GetCurrentLevel() + amount); }

Ref<mc> CheatsManager::Ball() {
  const Ref<SceneLoader> flow = SceneLoader::Instance();
  return flow && !flow->IsInLevel() ? nullptr : mc::Instance();
}

// Calls `act` in a running level. Enters and begins the level if necessary.
void CheatsManager::InLevel(void (*act)()) {
  const Ref<SceneLoader> flow = SceneLoader::Instance();
  if (flow && flow->IsInTower()) return LogWarning("This cheat does not work in the second mode.");
  CloseDebugger();
  if (flow && !flow->IsInLevel()) flow->OnPlayClicked();
  if (const Ref<CheatsManager> cheats = Instance()) cheats->StartRoutine(WhenReady(act));
}

Routine CheatsManager::WhenReady(void (*act)()) {
  constexpr double longest = 20;  // seconds; without a connection the level may never load
  const double end = Clock::RealTime() + longest;
  const auto isReady = [] {
    const Ref<GameManager> game = GameManager::Instance();
    return game && !game->levelPreparing && Ball();
  };
  co_await Until([=] { return isReady() || Clock::RealTime() > end; });
  if (!isReady()) co_return LogWarning("The cheat was not applied: no level has started within 20 seconds.");
  GameManager::Instance()->OnPlayClicked();
  if (!GameManager::Instance()->playClicked)
    co_return LogWarning("The cheat was not applied: the level did not start.");
  act();
}

void CheatsManager::AutoPlay() { InLevel(DebugCommands::AutoPlay); }

void CheatsManager::EndLevel() {
  InLevel([] {
    DebugCommands::Skip();
    if (const auto bar = Expected<NavBarManager>()) bar->CheatHideNavBar();
  });
}

void CheatsManager::Reload() {
  Preferences::Set(PlayerPrefsKeys::VORTEL_ALREADY_PLAYED_LEVEL, 0);
  CloseDebugger();
  if (const auto game = GameManager::Instance(); game && Ball()) return game->ReloadScene();
  if (const auto flow = Expected<SceneLoader>()) flow->ReloadSagaMap(true);
}

void CheatsManager::CloseDebugger() {
  if (DebuggerCanvas::Instance()) DebuggerCanvas::Instance()->Close();
}

void CheatsManager::TakePictures() {
  CloseDebugger();
  if (const auto maker = First<ScreenShotMaker>()) maker->StartRoutine(maker->MakeScreenShots());
}

// ---- visible parts ----

void CheatsManager::OnCreated() {
  static Ref<CheatsManager> first;
  if (!KeepFirst(first, *this)) return;
  HidePanel::HideChangeState.Add(this, [this](bool) { AddCheats(); });
}

void CheatsManager::AddCheats() {
  if (!DebuggerCanvas::Instance() || std::exchange(initialized_, true)) return;
  DebuggerCanvas::Instance()->atTop.emplace_back([](Screen& home) {
    home.Buttons({{"Auto play", AutoPlay}, {"End level", EndLevel}, {"Reload", Reload}});
    home.Stepper([] { return Format("Coins {}", CurrencyManager::GetCurrency()); },
                 [](int direction) { CurrencyManager::AddCurrency(10'000 * direction); });
    home.Stepper([] { return Format("Level {}", GetCurrentLevel()); }, AddLevel);
    home.Button("Pictures for the stores", TakePictures);
    home.Toggle("Frame rate", FrameRateCounter::IsShown(), FrameRateCounter::Show);
    home.Separator(24);
  });
}

}  // namespace debugger
