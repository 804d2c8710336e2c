#pragma once
#include <string>

namespace game {

// What a product of the second mode's shop brings: energy for "hammerpack1" to "6", cash for "cashpack1" to "6", also
// with the store's prefix. Energy of the shop's video for everything else.
int ShopAmount(const std::string& productId);

}  // namespace game
