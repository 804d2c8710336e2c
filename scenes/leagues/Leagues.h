#pragma once

namespace engine {
class GameObject;
class Templates;
}  // namespace engine

// The climb after a win, the page with all leagues, and what follows a promotion.
namespace scenes {

void AddLeagues(engine::GameObject& managers);
void AddLeaguePopups(engine::Templates& templates);

}  // namespace scenes
