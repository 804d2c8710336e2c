#pragma once
#include <utility>

namespace game {

// The live record of a class: Config<PlayerControlls>().damping. Read it at each use, since the remote configuration
// arrives while the game runs; it costs next to nothing. RemoteConfigsData.h lists the classes.
template <class T>
const T& Config();

// Replaces the live record. For debug screens.
template <class T>
void SetConfig(T record);

// Replaces the live record during its lifetime. For tests: const ConfigOverride longer(LevelLength{.Factor = 2});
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
