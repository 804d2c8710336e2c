#include "game/meta/saga/missions/MissionObjectiveScreen.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/meta/saga/missions/Mission.h"
#include "game/meta/saga/run/BoostersManager.h"
#include "game/texts/LocalizationManager.h"
#include "game/ui/popups/PopupView.h"

namespace game {

void MissionObjectiveScreen::OnCreated() {
  playButton->Clicked.Add(this, [this] {
    if (const Ref<PopupView> popup = FindAbove<PopupView>()) return popup->RequestClose();
    Object().SetActive(false);
  });
}

void MissionObjectiveScreen::Show(const Mission& mission, int objective) {
  const std::string gems = Format("{} <sprite name=\"icons/gem-stone!\">", objective);
  task->SetText(LocalizationManager::GetString("MISSION_COLLECT", gems));
  const BoostersManager::BoosterType booster = BoostersManager::BoosterFor(mission.rewardType);
  reward->SetSprite(BoostersManager::PictureOf(booster));
  rewardEffect->SetText(BoostersManager::WhatItDoes(booster));
  rewardQuantity->SetText(Format("x{}", mission.rewardQuantity));
}

}  // namespace game
