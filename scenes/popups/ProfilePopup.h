#pragma once

namespace engine {
struct Layout;
class Rect;
class Templates;
}  // namespace engine

namespace scenes {

void AddProfilePopup(engine::Templates& templates);

// The player's face. Opens the profile.
void AddProfileButton(engine::Rect& screen, const engine::Layout& layout);

}  // namespace scenes
