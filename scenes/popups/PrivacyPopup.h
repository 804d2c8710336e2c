/*
 * Declares the function that registers the template of the privacy popup.
 */
#pragma once

namespace engine {
class Templates;
}

namespace scenes {

void AddPrivacyPopup(engine::Templates& templates);

}  // namespace scenes
