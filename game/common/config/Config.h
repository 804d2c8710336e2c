#pragma once
#include <utility>

namespace game {

// Returns the current record of a class: Config<PlayerControlls>().damping. Call it at each use, since the remote
// configuration arrives while the game runs; the call is cheap. RemoteConfigsData.h lists the classes.
template <class T>
const T& Config();

// Replaces the current record. For RemoteConfigsLoader and debug screens.
template <class T>
void SetConfig(T record);

// Replaces the current record until the end of the scope. For tests and debug screens.
//
//   const ConfigOverride longer(LevelLength{.Factor = 2});
template <class T>
class ConfigOverride {
 public:
  explicit ConfigOverride(T record) : before_(Config<T>()) { SetConfig(std::move(record)); }
  ~ConfigOverride() { SetConfig(std::move(before_)); }
  ConfigOverride(const ConfigOverride&) = delete;
  ConfigOverride& operator=(const ConfigOverride&) = delete;

 private:
  T before_;
};

}  // namespace game
