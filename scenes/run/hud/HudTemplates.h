#pragma once
#include "game/common/Game.h"

namespace engine {
class Templates;
class Transform;
}  // namespace engine
namespace game {
struct ComboFeedbackData;
class ThemeManager;
class colorSchemen;
}  // namespace game

namespace scenes {

void AddRunHud(engine::GameObject& object, game::Ref<game::colorSchemen> colours);  // the display over a run
void AddCoinPickup(engine::GameObject& hud, engine::Transform& ball);       // flies coins from the ball to the purse
void AddLevelRibbons(engine::GameObject& hud, game::ThemeManager& themes);  // the titles of bonus and boss levels
void AddQuestBar(engine::Rect& hud);                 // shown in levels that the player plays for a country quest
void AddHudTemplates(engine::Templates& templates);  // the texts that pop up
const game::ComboFeedbackData& ComboPraise();        // words of praise, stronger for longer combos

}  // namespace scenes
