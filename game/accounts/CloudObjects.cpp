#include "game/accounts/CloudObjects.h"

namespace game {
RECORD_FIELDS(ProgressCloudObject, SchemaVersion, UpdatedAt, Json, Unreadable)
RECORD_FIELDS(WalletCloudObject, SchemaVersion, UpdatedAt, Json, Unreadable)
RECORD_FIELDS(SkinsCloudObject, SchemaVersion, UpdatedAt, Json, Unreadable)
RECORD_FIELDS(CollectionsCloudObject, SchemaVersion, UpdatedAt, Json, Unreadable)
RECORD_FIELDS(MissionsCloudObject, SchemaVersion, UpdatedAt, Json, Unreadable)
RECORD_FIELDS(RaceCloudObject, SchemaVersion, UpdatedAt, Json, Unreadable)
RECORD_FIELDS(LeagueCloudObject, SchemaVersion, UpdatedAt, Json, Unreadable)
RECORD_FIELDS(ProfileCloudObject, SchemaVersion, UpdatedAt, Json, Unreadable)
RECORD_FIELDS(StatsCloudObject, SchemaVersion, UpdatedAt, Json, Unreadable)
RECORD_FIELDS(OnboardingCloudObject, SchemaVersion, UpdatedAt, Json, Unreadable)
RECORD_FIELDS(VortelCloudProgress, SchemaVersion, MaxLevel, BestScore, Coins, Gems)
}  // namespace game
