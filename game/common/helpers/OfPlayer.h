#pragma once
#include <utility>

namespace game {

// Counts how often the game has started, within the program, for a player.
class PlayerTurn {
 public:
  static void Next() { ++number; }  // Preload calls it at each start, also at that for another player
  static int Number() { return number; }

 private:
  inline static int number = 0;
};

// A value that belongs to the player, in a static variable or in an object that outlives the scenes. When the game
// starts anew for another player, it has its first value again; nobody has to reset it.
//
//   inline static OfPlayer<bool> IsFreeChest;
//   inline static OfPlayer<int> lastLevel = -1;
//
// Use it like the value. Where a reference is needed, write `*lastLevel`. Main thread only.
template <class T>
class OfPlayer {
 public:
  constexpr OfPlayer(T first = T()) : first_(first), value_(std::move(first)) {}
  OfPlayer(const OfPlayer&) = delete;
  OfPlayer& operator=(const OfPlayer&) = delete;
  T& operator=(T value) { return **this = std::move(value); }

  T& operator*() {
    if (std::exchange(turn_, PlayerTurn::Number()) != turn_) value_ = first_;
    return value_;
  }
  T* operator->() { return &**this; }
  operator const T&() { return **this; }

 private:
  T first_, value_;
  int turn_ = 0;
};

}  // namespace game
