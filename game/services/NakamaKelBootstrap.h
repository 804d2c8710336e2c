#pragma once

namespace game {

// Lets the client of the game's server tell analytics what happens to it.
class NakamaKelBootstrap {
 public:
  static void Register();  // harmless when it was called before
};

}  // namespace game
