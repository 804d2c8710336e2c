#pragma once
#include <sys/types.h>

#include <string>
#include <vector>

// Simulated players, who try levels before they are in the game. Each plays in a process of its own.
class FirstPlayers {
 public:
  // Call it before the process uses anything of the game: the players start as copies of the process.
  explicit FirstPlayers(int count);
  ~FirstPlayers();
  FirstPlayers(const FirstPlayers&) = delete;
  FirstPlayers& operator=(const FirstPlayers&) = delete;

  // Returns how many of the tries `first` to `end` - 1 are lost in the level of these stretches. Half of the tries are
  // those of a good player, the others those of a slow one. The same try always ends in the same way.
  int CountLost(const std::string& stretches, int first, int end);

 private:
  struct Player {
    pid_t process = 0;
    int orders = -1, answers = -1;
  };
  std::vector<Player> players_;
};
