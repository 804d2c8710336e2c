#include "game/meta/saga/missions/MissionObjectiveScreen.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "game/meta/saga/missions/Mission.h"
#include "game/run/BoostersManager.h"
#include "game/texts/LocalizationManager.h"
#include "game/ui/kits/Parts.h"
#include "game/ui/popups/PopupView.h"

namespace game {

void MissionObjectiveScreen::OnCreated() {
  WhenClicked(playButton, *this, [this] {
    if (const Ref<PopupView> popup = FindAbove<PopupView>()) return popup->RequestClose();
    Object().SetActive(false);
  });
}

void MissionObjectiveScreen::Show(const Mission& mission, int objective) {
  const std::string gems = Format("{} <sprite name=\"icons/gem-stone!\">", objective);
  SetText(task, LocalizationManager::GetString("MISSION_COLLECT", gems));
  const BoostersManager::BoosterType booster = BoostersManager::BoosterFor(mission.rewardType);
  SetSprite(reward, BoostersManager::PictureOf(booster));
  SetText(rewardEffect, BoostersManager::WhatItDoes(booster));
  SetText(rewardQuantity, Format("x{}", mission.rewardQuantity));
}

}  // namespace game
