#pragma once

namespace game {

// Makes the server client send its analytics events through the SDK, like those of the game.
class NakamaKelBootstrap {
 public:
  static void Register();  // call before the server client starts
};

}  // namespace game
