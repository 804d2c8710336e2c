#pragma once

namespace engine {
class GameObject;
class Templates;
}  // namespace engine

// The player's climb in the league after a win, the page with all leagues, and the rewards of a promotion.
namespace scenes {

void AddLeagues(engine::GameObject& managers);
void AddLeaguePopups(engine::Templates& templates);

}  // namespace scenes
