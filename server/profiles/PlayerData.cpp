/*
 * Describes how the profile records are read from and written to JSON. Plain records only list
 * their fields. GuildOverride and PlayerGameData need a form of their own, so their FieldTypeOf
 * functions convert them to and from the small private records GameDataText and OverrideText,
 * which then use the ordinary record code.
 */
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
struct GameDataText {  // JSON cannot contain bytes
  std::string TypeUrl, Value;
  static const base::Record& Fields();
};
RECORD_FIELDS(GameDataText, TypeUrl, Value)

struct OverrideText {
  std::vector<std::string> Values;
  static const base::Record& Fields();
};
RECORD_FIELDS(OverrideText, Values)
}  // namespace

// Reads two forms but writes only the first: {"Values":["A","B"]} and the plain list ["A","B"]
// both give the values A and B. A list that is read and saved again therefore becomes an object.
const base::FieldType& FieldTypeOf(const GuildOverride*) {
  // These are static because the lambdas below capture nothing and can reach them only that way.
  static const base::FieldType& text = base::detail::TypeFor<OverrideText>();
  // The format of earlier builds.
  static const base::FieldType& list = base::detail::TypeFor<std::vector<std::string>>();
  static const base::FieldType type{.read =
                                        [](const base::FieldType&, void* field, base::detail::JsonReader& json) {
                                          auto& values = static_cast<GuildOverride*>(field)->Values;
                                          OverrideText read;
                                          // The second attempt uses the same reader, so it relies
                                          // on the failed first one leaving the value unread.
                                          if (!text.read(text, &read, json)) return list.read(list, &values, json);
                                          // Copied only after the whole object was read, so a
                                          // half-read object leaves the field as it was.
                                          values = read.Values;
                                          return true;
                                        },
                                    .write =
                                        [](const base::FieldType&, const void* field, base::detail::JsonWriter& json) {
                                          const OverrideText written{static_cast<const GuildOverride*>(field)->Values};
                                          text.write(text, &written, json);
                                        }};
  return type;
}

// Value holds raw bytes, so it is stored as Base64: the bytes "abc" are written as "YWJj" and
// decoded again on reading.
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
                                            // Text that is not valid Base64 counts as an
                                            // unreadable value. Other exceptions pass through.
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
