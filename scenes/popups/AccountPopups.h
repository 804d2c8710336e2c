#pragma once

namespace engine {
class Templates;
}

namespace scenes {

// What the profile asks the player about his account: which of two he keeps, and whether he really wants to leave or
// delete it.
void AddAccountPopups(engine::Templates& templates);

}  // namespace scenes
