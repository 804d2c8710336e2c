#include "server/profiles/PlayerData.h"

#include "base/Errors.h"
#include "sdk/core/Crypto.h"

namespace server {
ENUM_NAMES(SubscriptionType, NoSub, Gold, Elite)
RECORD_FIELDS(Badge, BestInPosition, Counter, CampaignId, Tier)
RECORD_FIELDS(GuildData, Id, Name, Logo, NameOverride, FrameOverride)
RECORD_FIELDS(PlayerData, Id, DisplayName, AvatarUrl, AvatarId, Points, PositionInRanking, CountryCode, Badge,
              SubscriptionType, FrameId, BadgeIds, Guild, Online, LastActiveUnix, Presence, GameData)

namespace {
struct GameDataText {  // bytes are no JSON
  std::string TypeUrl, Value;
  static const base::Record& Fields();
};
RECORD_FIELDS(GameDataText, TypeUrl, Value)
}  // namespace

const base::FieldType& FieldTypeOf(const PlayerGameData*) {
  static const base::FieldType& text = base::detail::TypeFor<GameDataText>();
  static const base::FieldType type{.read =
                                        [](const base::FieldType&, void* field, base::detail::JsonReader& json) {
                                          GameDataText read;
                                          if (!text.read(text, &read, json)) return false;
                                          try {
                                            *static_cast<PlayerGameData*>(field) = {
                                                read.TypeUrl, sdk::Crypto::FromBase64(read.Value)};
                                            return true;
                                          } catch (const base::InvalidData&) {
                                            return false;
                                          }
                                        },
                                    .write =
                                        [](const base::FieldType&, const void* field, base::detail::JsonWriter& json) {
                                          const auto& data = *static_cast<const PlayerGameData*>(field);
                                          const GameDataText written{data.TypeUrl, sdk::Crypto::ToBase64(data.Value)};
                                          text.write(text, &written, json);
                                        }};
  return type;
}

}  // namespace server
