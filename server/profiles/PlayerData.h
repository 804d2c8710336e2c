#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "server/presence/PlayerPresence.h"

namespace server {

enum class SubscriptionType { NoSub = 0, Gold = 1, Elite = 2 };
const base::EnumNames& NamesOf(SubscriptionType);

struct Badge {
  int BestInPosition = 0, Counter = 0;
  std::string CampaignId = {};
  int Tier = 0;
  static const base::Record& Fields();
};

// Texts that the server sends in place of a guild's name or frame. This game stores them, but does not use them.
struct GuildOverride {
  std::vector<std::string> Values = {};
  bool operator==(const GuildOverride&) const = default;
};
const base::FieldType& FieldTypeOf(const GuildOverride*);

struct GuildData {
  std::string Id = {}, Name = {}, Logo = {};
  std::optional<GuildOverride> NameOverride = {}, FrameOverride = {};
  static const base::Record& Fields();
};

// Data of the game that belongs to a player, as the bytes of a message.
struct PlayerGameData {
  std::string TypeUrl = {}, Value = {};
};
const base::FieldType& FieldTypeOf(const PlayerGameData*);

// The profile of a player, such as another player in a leaderboard or tournament.
struct PlayerData {
  std::string Id = {}, DisplayName = {}, AvatarUrl = {}, AvatarId = {};
  std::int64_t Points = 0;
  int PositionInRanking = 0;
  std::string CountryCode = {};
  std::optional<server::Badge> Badge = {};
  server::SubscriptionType SubscriptionType = server::SubscriptionType::NoSub;
  std::string FrameId = {};
  std::vector<std::string> BadgeIds = {};
  std::optional<GuildData> Guild = {};
  bool Online = false;
  int LastActiveUnix = 0;
  std::optional<PlayerPresence> Presence = {};  // empty if the server did not say
  std::optional<PlayerGameData> GameData = {};
  static const base::Record& Fields();
};

}  // namespace server
