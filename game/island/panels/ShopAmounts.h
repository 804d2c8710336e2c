#pragma once
#include <string>

namespace game {

// The content of a product in the second mode's shop: energy for "hammerpack1" to "6", cash for "cashpack1" to "6",
// with or without the store's prefix. For any other id, the energy of the shop's video.
int ShopAmount(const std::string& productId);

}  // namespace game
