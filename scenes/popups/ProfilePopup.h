#pragma once

namespace engine {
struct Layout;
class Rect;
class Templates;
}  // namespace engine

namespace scenes {

void AddProfilePopup(engine::Templates& templates);

// The player's face, which opens his profile.
void AddProfileButton(engine::Rect& screen, const engine::Layout& layout);

}  // namespace scenes
