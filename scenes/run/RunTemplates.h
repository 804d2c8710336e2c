#pragma once
#include "game/common/Game.h"

namespace engine {
class Scenes;
class Templates;
}  // namespace engine
namespace game {
class Base;
}

namespace scenes {

void AddGameplay(engine::Scenes& list, engine::Templates& templates);  // "MainScene" and its templates
void AddEndlessMode(engine::Scene& scene, game::Base& tower);
void AddDebris(engine::Scene& scene);  // fragments of broken rings; every tower needs them
void AddRunStates();                   // adds the states that driven runs can query in a level

// Says which screens may come between two levels. Add a row for each new one.
void SetLevelBreaks();

// Rings with a behaviour of their own, which levels refer to by name: "Ring swinging", "Ring stack", "Ring cracked",
// "Ring glass", "Ring sinking", "Ring paddle" and "Ring button". Also "Mission finish", the last ring of a mission.
void AddSpecialRings(engine::Templates& list);

// Adds small particles to the air before the camera, which show how fast the ball falls. Each particle stays in its
// place while the camera moves.
engine::Particles& AddDrift(engine::GameObject& camera, const char* name, const char* picture, float size);

}  // namespace scenes
