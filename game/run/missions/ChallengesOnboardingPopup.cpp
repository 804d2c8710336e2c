/*
 * Plays an introduction in which booster icons pop in and, on a press of the button, fly one after
 * another to the missions' tab of the navigation bar. The icons' resting places are recorded once
 * at creation and restored at each enabling, because a flight leaves the icons moved and shrunk to
 * nothing. The landing of the last icon starts the closing of the popup and opens the tab. The
 * navigation bar is blocked while the icons wait and unblocked on the press or on disabling.
 */
#include "game/run/missions/ChallengesOnboardingPopup.h"

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Group.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/missions/MissionsTab.h"
#include "game/run/navbarandclouds/NavBarCanvasSwitcher.h"
#include "game/run/navbarandclouds/NavBarManager.h"

namespace game {
constexpr float flight = 0.5f, between = 0.2f, secondsToClear = 1.2f;

void ChallengesOnboardingPopup::OnCreated() {
  WhenClicked(button, *this, &ChallengesOnboardingPopup::OpenChallengesTabAnimation);
  FSMManager::onGamePhaseChanged.Add(this, [this](GamePhase, GamePhase phase) {
    if (phase != GamePhase::MAIN_MENU) Object().SetActive(false);
  });
  // Null entries go before the places are recorded, so `boosterIcons` and `iconPlaces_` keep
  // matching indexes, on which OnEnabled relies.
  std::erase(boosterIcons, nullptr);  // references that are not set
  for (const Ref<Rect>& icon : boosterIcons) iconPlaces_.push_back(icon->Position());
}

void ChallengesOnboardingPopup::OnEnabled() {
  constexpr float appear = 0.3f;
  for (std::size_t i = 0; i < boosterIcons.size(); ++i) {
    boosterIcons[i]->SetPosition(iconPlaces_[i]);
    Transform& icon = boosterIcons[i]->Place();
    icon.SetScale(0);
    // The delays stagger the icons: 0.15, 0.3 and 0.45 seconds for the first three.
    icon.ScaleTo(1, appear).Ease(Ease::OutBack, 2).Delay(appear / 2 * static_cast<float>(i + 1)).Play(this);
  }
  SetInteractable(button, true);
  NavBarManager::BlockNavBarVisibility(this);
  if (!visualParent) return;
  visualParent->SetAlpha(0);
  visualParent->FadeTo(1, appear / 2).Play(this);
  visualParent->Place().SetScale(0.85f);
  visualParent->Place().ScaleTo(1, appear).Ease(Ease::OutBack, 1.4f).Play(this);
}

void ChallengesOnboardingPopup::OnDisabled() {
  StopTweens(this);
  // Covers a popup that closes without a press of the button; after a press the bar has been
  // unblocked already.
  NavBarManager::UnblockNavBarVisibility(this, true);
}

static Ref<Transform> MissionsTabOfTheBar() {
  const Ref<NavBarManager> bar = NavBarManager::Instance();
  return bar && bar->canvasSwitcher ? bar->canvasSwitcher->Active().challengeButtonTransform : nullptr;
}

void ChallengesOnboardingPopup::OpenChallengesTabAnimation() {
  // Stored before the animation, so that leaving halfway still counts as onboarded.
  Preferences::Set(PlayerPrefsKeys::MISSION_ONBOARDED, 1);
  SetInteractable(button, false);
  // Brings appearing icons to full size first. It has to precede the fade and the flights, which
  // play under the same owner and would be finished too.
  FinishTweens(this);
  NavBarManager::UnblockNavBarVisibility(this, true);
  if (const Ref<NavBarManager> bar = Expected<NavBarManager>()) {
    bar->ShowNavBar();
    bar->ManualRefresh();
  }
  if (visualParent) visualParent->FadeTo(0, 0.25f).Play(this);
  const Ref<Transform> target = MissionsTabOfTheBar();
  // Without a tab or icons nothing can land, so the closing steps run at once.
  if (!target || boosterIcons.empty()) return Arrived();
  float delay = between;
  for (std::size_t i = 0; i < boosterIcons.size(); ++i) {
    Fly(*boosterIcons[i], *target, delay, i < pitchAudio.size() ? pitchAudio[i] : 1);
    delay += between;
  }
}

void ChallengesOnboardingPopup::Fly(Rect& icon, Transform& target, float delay, float pitch) {
  // `manualTargetUI` replaces only the goal of the flight; the punch on landing still plays on
  // `target`.
  const Ref<Rect> goal = (manualTargetUI ? *manualTargetUI : target).Get<Rect>();
  // The new tab gets its position during the delay.
  CallAfter(this, Seconds(delay), [this, icon = Ref<Rect>(icon), goal] {
    if (icon && goal) icon->MoveTo(PositionAt(*icon, goal->Center()), flight).Ease(Ease::InOutCirc).Play(this);
  });
  Sequence steps;
  // The shrinking starts 0.2 seconds after the move and lasts 0.3, so both end together: with a
  // delay of 0.2, at 0.7 seconds.
  steps.Pause(delay + between).Then(icon.Place().ScaleTo(0, flight - between));
  steps.Call([this, isLast = boosterIcons.back() == Ref<Rect>(icon), target = Ref<Transform>(target), pitch] {
    SagaMapSoundManager::Play(feedbackAudio, pitch);
    if (target) {
      // Landings are 0.2 seconds apart, as long as a punch lasts, so the previous one is completed
      // before the next starts.
      FinishTweens(target);
      target->ScaleTo(1.2f, 0.2f).Punch().Play(target);
    }
    if (isLast) Arrived();
  });
  steps.Play(this);
}

void ChallengesOnboardingPopup::Arrived() {
  // The tab opens immediately in both cases; with a background the popup stays active until its
  // fade is over.
  if (backGround) {
    backGround->ColorTo(backGround->Color().WithAlpha(0), secondsToClear).Play(this);
    CallAfter(this, Seconds(secondsToClear), [this] { Object().SetActive(false); });
  } else {
    Object().SetActive(false);
  }
  const Ref<MissionsManager> missions = MissionsManager::Instance();
  if (missions && missions->missionsTab) missions->missionsTab->OpenMissionTab();
}

}  // namespace game
