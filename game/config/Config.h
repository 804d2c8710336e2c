#pragma once
#include <memory>
#include <utility>

#include "game/config/RemoteConfigsData.h"
#include "game/config/RemoteConfigsLoader.h"

namespace game {

// Where the root holds the record of a class.
template <class T>
constexpr std::shared_ptr<const T> RemoteConfigsData::*ConfigField = nullptr;
#define FIELD(Type, name) \
  template <>             \
  inline constexpr auto ConfigField<Type> = &RemoteConfigsData::name;
ALL_CONFIGS(FIELD)
#undef FIELD

// The live record of a class: Config<PlayerControlls>().damping. Read it at each use, since the remote configuration
// arrives while the game runs; it costs next to nothing.
template <class T>
const T& Config() {
  return *(RemoteConfigsLoader::Data().*ConfigField<T>);
}

// Puts a record in the place of the live one. For debug screens.
template <class T>
void SetConfig(T record) {
  RemoteConfigsLoader::DataToChange().*ConfigField<T> = std::make_shared<const T>(std::move(record));
}

// Does so while it lives. For tests: const ConfigOverride longer(LevelLength{.Factor = 2});
template <class T>
class ConfigOverride {
 public:
  explicit ConfigOverride(T record) : before(Config<T>()) { SetConfig(std::move(record)); }
  ~ConfigOverride() { SetConfig(std::move(before)); }
  ConfigOverride(const ConfigOverride&) = delete;
  ConfigOverride& operator=(const ConfigOverride&) = delete;

 private:
  T before;
};

}  // namespace game
