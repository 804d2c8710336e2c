#pragma once

namespace game {

// Forwards events of the game server's client to analytics.
class NakamaKelBootstrap {
 public:
  static void Register();  // call once; further calls do nothing
};

}  // namespace game
