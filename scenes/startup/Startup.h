#pragma once

namespace engine {
class Scenes;
class Templates;
}  // namespace engine

namespace scenes {

// The scenes from the start of the program to the map: "Startup" and "Preload".
void AddStartup(engine::Scenes& list);

}  // namespace scenes
