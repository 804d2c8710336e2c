/*
 * Converts a player message from the server into PlayerData. Plain fields are copied directly,
 * while presence, badge, guild and game data are set only if the message has them. An absent badge
 * thus stays an empty optional and differs from a badge full of zeros.
 */
#include "server/profiles/PlayerDataMapper.h"

#include "server/presence/GrpcPresenceProtoMapper.h"
#include "server/wire/generic.pb.h"

namespace server {
namespace api = nakama::api;

template <class Wire>
static std::vector<std::string> Copy(const Wire& texts) {
  return {texts.begin(), texts.end()};
}

static SubscriptionType MapSubscriptionType(api::SubscriptionType type, const sdk::LogCategory& log) {
  // The cast keeps the number, so 1 becomes Gold, and both enums must number their values alike.
  // The check covers only the message's enum: a value added there must also be added to
  // SubscriptionType.
  if (api::SubscriptionType_IsValid(type)) return static_cast<SubscriptionType>(type);
  log.Warn("Unknown proto subscription type: {}, defaulting to {}", static_cast<int>(type), "NoSub");
  return SubscriptionType::NoSub;
}

PlayerData MapPlayerData(const api::PlayerData& player, const sdk::LogCategory& log) {
  PlayerData data{.Id = player.user_id(),
                  .DisplayName = player.display_name(),
                  .AvatarUrl = player.avatar_url(),
                  .AvatarId = player.avatar_id(),
                  .Points = player.points(),
                  .PositionInRanking = player.position_in_ranking(),
                  .CountryCode = player.country_code(),
                  .SubscriptionType = MapSubscriptionType(player.subscription_type(), log),
                  .FrameId = player.frame_id(),
                  .BadgeIds = Copy(player.badge_ids()),
                  .Online = player.online(),
                  .LastActiveUnix = player.last_active_unix()};
  if (player.has_presence()) data.Presence = GrpcPresenceProtoMapper::MapPlayerPresence(player.presence());
  if (player.has_badge()) {
    const api::Badge& badge = player.badge();
    // Filled by position, so the order must match the members of Badge.
    data.Badge = {badge.best_position(), badge.counter(), badge.campaign_id(), badge.tier()};
  }
  if (player.has_guild()) {
    const api::GuildData& guild = player.guild();
    data.Guild = {guild.id(), guild.name(), guild.logo()};
    // An override without texts still becomes a present override with an empty list.
    if (guild.has_name_override()) data.Guild->NameOverride = {Copy(guild.name_override().values())};
    if (guild.has_frame_override()) data.Guild->FrameOverride = {Copy(guild.frame_override().values())};
  }
  if (player.has_game_data()) data.GameData = {player.game_data().type_url(), player.game_data().value()};
  return data;
}

}  // namespace server
