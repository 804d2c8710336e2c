#include "game/run/missions/MissionObjectiveScreen.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "game/parts/popups/PopupView.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/boosters/BoostersManager.h"
#include "game/run/missions/Mission.h"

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
