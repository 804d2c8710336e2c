#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>

#include "base/Record.h"

namespace server {

enum class PresenceStatus { Offline = 0, Online = 1, InLobby = 2, InGame = 3 };
const base::EnumNames& NamesOf(PresenceStatus);

// What a player is doing right now, with whatever the game adds to it.
struct PlayerPresence {
  PresenceStatus Status = PresenceStatus::Offline;
  std::map<std::string, std::string> Metadata = {};
  bool operator==(const PlayerPresence&) const = default;
  static const base::Record& Fields();
};
using PresenceRef = std::shared_ptr<const PlayerPresence>;  // a new one for each change

struct FriendPresence : PlayerPresence {
  std::int64_t LastActiveUnix = 0;
};
using FriendPresences = std::map<std::string, FriendPresence>;  // by user id

}  // namespace server
