/*
 * Declares the function that registers the template "Account loading popup".
 */
#pragma once

namespace engine {
class Templates;
}

namespace scenes {

void AddAccountLoadingPopup(engine::Templates& templates);

}  // namespace scenes
