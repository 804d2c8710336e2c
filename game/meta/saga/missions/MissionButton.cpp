#include "game/meta/saga/missions/MissionButton.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/meta/saga/missions/Mission.h"
#include "game/meta/saga/missions/MissionsManager.h"
#include "game/meta/saga/run/BoostersManager.h"
#include "game/texts/LocalizationManager.h"

namespace game {

void MissionButton::OnCreated() { playVisual->Clicked.Add(this, &MissionButton::ButtonClicked); }

void MissionButton::SetupButtonVisual(const Mission& mission, int index) {
  currentMissionIndex_ = index;
  openVisual->SetActive(true);
  lockVisual->SetActive(false);
  missionName->SetText(mission.Title());
  missionUIVisual->SetSprite(mission.missionUIVisual);
  ActivateCorrespondingRewardVisual(mission.rewardType, mission.rewardQuantity);
  playVisual->Object().SetActive(!mission.completed);
  completedVisual->SetActive(mission.completed);
}

void MissionButton::ActivateCorrespondingRewardVisual(MissionRewardType type, int quantity) {
  const BoostersManager::BoosterType booster = BoostersManager::BoosterFor(type);
  reward->SetSprite(BoostersManager::PictureOf(booster));
  rewardEffect->SetText(BoostersManager::WhatItDoes(booster));
  rewardGround->SetColor(BoostersManager::ColorOf(booster));
  rewardQuantity->SetText(Format("x{}", quantity));
}

void MissionButton::SetupLockedButton(int levelNumber) {
  openVisual->SetActive(false);
  lockVisual->SetActive(true);
  lockedText->SetText(LocalizationManager::GetString("MISSION_LOCKED", Format("{}", levelNumber)));
}

void MissionButton::ButtonClicked() {
  const Ref<MissionsManager> missions = MissionsManager::Instance();
  if (!missions) return;
  missions->SelectMission(currentMissionIndex_);
  missions->LoadSelectedLevel();
}

}  // namespace game
