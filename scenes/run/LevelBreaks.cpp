#include "game/home/bonusandbosslevels/ExoticLevelManager.h"
#include "game/home/mapchests/ChestRoadManager.h"
#include "game/home/races/Race.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/IWorldMap.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "scenes/run/RunTemplates.h"

namespace scenes {
using namespace game;

void SetLevelBreaks() {
  using enum LevelBreak::Screen;
  constexpr int ever = LevelBreak::Ever;
  LevelBreak::atHome = {
      {Country, ever, GameManager::LeadsToCountry},  // while it waits, the next level follows at once
      {WorldNews, 0, IWorldMap::IsNew},
      {ChestRoom},
      {Chest, 1, ChestRoadManager::IsAnyDue},
      {SecondMode, ever, NavBarManager::IsMasterNew},
      {Greeting, ever},
      {Rating},
      {League, ever},  // comes right after the win, unless another screen is due
  };
  LevelBreak::beforeRun = {
      {RaceResult, 0, Race::IsOver},  // the player is congratulated before the next offer comes
      {BallShop, 2},
      {LevelOffer, ever, ExoticLevelManager::HasOffer, "refusedLevelOffers"},
      {Race, ever, nullptr, "refusedRaces"},
      {Missions, ever},
  };
}

}  // namespace scenes
