/*
 * Declares the function that registers the template of the survey popup.
 */
#pragma once

namespace engine {
class Templates;
}

namespace scenes {

void AddSurveyPopup(engine::Templates& templates);

}  // namespace scenes
