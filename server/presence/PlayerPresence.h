#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>

#include "base/Record.h"

namespace server {

enum class PresenceStatus { Offline = 0, Online = 1, InLobby = 2, InGame = 3 };
const base::EnumNames& NamesOf(PresenceStatus);

// Whether another installation of the game is active on the same account.
enum class PresenceInstallationMutexStatus { Ok = 0, Conflict = 1 };
const base::EnumNames& NamesOf(PresenceInstallationMutexStatus);

using PresenceMetadata = std::map<std::string, std::string>;

// What a player is doing now, with additional data of the game.
struct PlayerPresence {
  PresenceStatus Status = PresenceStatus::Offline;
  PresenceMetadata Metadata = {};
  bool operator==(const PlayerPresence&) const = default;
  static const base::Record& Fields();
};

// The presence that the server should show until the next snapshot. Snapshots are compared by address: to send
// unchanged data again, create a new snapshot.
using PresenceSnapshot = std::shared_ptr<const PlayerPresence>;
PresenceSnapshot MakePresenceSnapshot(PresenceStatus status, PresenceMetadata metadata = {});

struct FriendPresence : PlayerPresence {
  std::int64_t LastActiveUnix = 0;
};
using FriendPresences = std::map<std::string, FriendPresence>;  // by user id

}  // namespace server
