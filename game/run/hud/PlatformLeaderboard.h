#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace game {

// The leaderboard of the phone's game service, which opens over the game. This build has no such service, and simulates
// the leaderboard with a sheet of its own.
class PlatformLeaderboard {
 public:
  // Sends the service a new record of the player. It keeps the highest score, also from other phones.
  static void Submit(std::int64_t score);
  // Also submits the player's best score, since the service may not know it, as after a sign-in. Only logs if the
  // scenes have set no sheet.
  static void Show();

  struct Row {
    std::string name, picture;
    std::int64_t score = 0;
    bool isPlayer = false;
  };
  static std::vector<Row> Rows();  // best score first; the player has a row once a score was submitted

  class Sheet {
   public:
    virtual ~Sheet() = default;
    virtual void Open(const std::vector<Row>& rows) = 0;
    inline static Sheet* Current = nullptr;  // set by the scenes
  };
};

}  // namespace game
