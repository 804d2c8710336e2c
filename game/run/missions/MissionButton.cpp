/*
 * Fills one entry of the missions tab and starts its mission on a press. An entry is set up either
 * as open, with its reward and a play button or a completed mark, or as locked, with the level
 * that unlocks it. The open setup remembers the index that a press later hands to MissionsManager,
 * so the entry needs a new setup when the selection there changes.
 */
#include "game/run/missions/MissionButton.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/boosters/BoostersManager.h"
#include "game/run/missions/Mission.h"
#include "game/run/missions/MissionsManager.h"

namespace game {

void MissionButton::OnCreated() { WhenClicked(playVisual, *this, &MissionButton::ButtonClicked); }

void MissionButton::SetupButtonVisual(const Mission& mission, int index) {
  currentMissionIndex_ = index;
  // Both setups switch both visuals, so an entry can change from locked to open and back.
  Show(openVisual, true);
  Show(lockVisual, false);
  SetText(missionName, mission.Title());
  SetSprite(missionUIVisual, mission.missionUIVisual);
  ActivateCorrespondingRewardVisual(mission.rewardType, mission.rewardQuantity);
  Show(playVisual, !mission.completed);
  Show(completedVisual, mission.completed);
}

void MissionButton::ActivateCorrespondingRewardVisual(MissionRewardType type, int quantity) {
  const BoostersManager::BoosterType booster = BoostersManager::BoosterFor(type);
  SetSprite(reward, BoostersManager::PictureOf(booster));
  SetText(rewardEffect, BoostersManager::WhatItDoes(booster));
  if (rewardGround) rewardGround->SetColor(BoostersManager::ColorOf(booster));
  SetText(rewardQuantity, Format("x{}", quantity));
}

void MissionButton::SetupLockedButton(int levelNumber) {
  Show(openVisual, false);
  Show(lockVisual, true);
  SetText(lockedText, LocalizationManager::GetString("MISSION_LOCKED", Format("{}", levelNumber)));
}

void MissionButton::ButtonClicked() {
  const Ref<MissionsManager> missions = Expected<MissionsManager>();
  if (!missions) return;
  // Selecting comes first, because LoadSelectedLevel takes no index and works on the selection.
  missions->SelectMission(currentMissionIndex_);
  missions->LoadSelectedLevel();
}

}  // namespace game
