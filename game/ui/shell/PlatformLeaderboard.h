#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace game {

// The leaderboard of the phone's own game service, which opens over the game and closes by itself. Here a sheet stands
// in for it.
class PlatformLeaderboard {
 public:
  static void Show();  // logs when the platform has none

  struct Row {
    std::string name, picture;
    std::int64_t score = 0;
    bool isPlayer = false;
  };
  static std::vector<Row> Rows();  // the best one first

  class Sheet {
   public:
    virtual ~Sheet() = default;
    virtual void Open(const std::vector<Row>& rows) = 0;
    inline static Sheet* Current = nullptr;  // the scenes have one
  };
};

}  // namespace game
