#pragma once
#include "game/parts/widgets/CurrencyFlyFx.h"

// Displays of the player's money, for any screen:
//
//   scenes::AddCoinPurse(screen, Layout::TopRight({290, 72}, {40, 80}))
namespace scenes {

// A dark field with a picture and the balance, which updates itself. Returns the picture, the target for flying coins.
engine::Picture& AddCoinPurse(engine::Rect& parent, const engine::Layout& layout);
engine::Picture& AddGemPurse(engine::Rect& parent, const engine::Layout& layout);

// Adds the effect that flies coins, above everything that the parent has so far. Call it last.
game::CurrencyFlyFx& AddCurrencyFly(engine::Rect& parent);
inline const game::CurrencyFlyVisual GemVisual = {.texture = "icons/gem-stone!"};  // for flying gems

}  // namespace scenes
