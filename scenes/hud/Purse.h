#pragma once
#include "game/ui/kits/CurrencyFlyFx.h"

// What the player owns, for any screen in one line: scenes::AddCoinPurse(screen, Layout::TopRight({290, 72}, {40, 80}))
namespace scenes {

// A dark field with a picture and the balance, which is always right. Gives the picture: things fly into that.
engine::Picture& AddCoinPurse(engine::Rect& parent, const engine::Layout& layout);
engine::Picture& AddGemPurse(engine::Rect& parent, const engine::Layout& layout);

// Flies coins over everything that the parent has so far; add it last.
game::CurrencyFlyFx& AddCurrencyFly(engine::Rect& parent);
inline const game::CurrencyFlyVisual GemVisual = {.texture = "icons/gem-stone!"};  // for a flight of gems

}  // namespace scenes
