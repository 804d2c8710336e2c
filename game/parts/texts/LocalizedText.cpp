/*
 * Looks up the text, fills in the value and writes the result to the label; without a label, it
 * does nothing.
 */
#include "game/parts/texts/LocalizedText.h"

#include "base/Random.h"
#include "engine/ui/Label.h"
#include "game/parts/texts/LocalizationManager.h"

namespace game {

void LocalizedText::OnEnabled() {
  const Ref<Label> label = Get<Label>();
  if (!label) return;
  std::string text = LocalizationManager::GetString(textID);
  if (!XXX.empty()) text = LocalizationManager::Fill(text, XXX);
  // Capitals come last, so that they include the filled-in value.
  label->SetText(capitalized ? LocalizationManager::Capitals(text) : text);
  if (randomColor) label->SetColor(colorRange.At(Random::OfDecoration().Between(0.0f, 1.0f)));
}

}  // namespace game
