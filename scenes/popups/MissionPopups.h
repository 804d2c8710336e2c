#pragma once

namespace engine {
class Templates;
}

namespace scenes {

void AddMissionPopups(engine::Templates& templates);  // the missions tab, and the screens of a mission level

}  // namespace scenes
