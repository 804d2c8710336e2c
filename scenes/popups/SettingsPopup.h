/*
 * Declares the function that registers the template "Settings popup".
 */
#pragma once

namespace engine {
class Templates;
}

namespace scenes {

void AddSettingsPopup(engine::Templates& templates);

}  // namespace scenes
