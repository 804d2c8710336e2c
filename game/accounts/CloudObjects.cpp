#include "game/accounts/CloudObjects.h"

namespace game {
RECORD_FIELDS(ProgressCloudObject, SchemaVersion, UpdatedAt, Json)
RECORD_FIELDS(WalletCloudObject, SchemaVersion, UpdatedAt, Json)
RECORD_FIELDS(SkinsCloudObject, SchemaVersion, UpdatedAt, Json)
RECORD_FIELDS(CollectionsCloudObject, SchemaVersion, UpdatedAt, Json)
RECORD_FIELDS(MissionsCloudObject, SchemaVersion, UpdatedAt, Json)
RECORD_FIELDS(RaceCloudObject, SchemaVersion, UpdatedAt, Json)
RECORD_FIELDS(LeagueCloudObject, SchemaVersion, UpdatedAt, Json)
RECORD_FIELDS(ProfileCloudObject, SchemaVersion, UpdatedAt, Json)
RECORD_FIELDS(StatsCloudObject, SchemaVersion, UpdatedAt, Json)
RECORD_FIELDS(OnboardingCloudObject, SchemaVersion, UpdatedAt, Json)
RECORD_FIELDS(VortelCloudProgress, SchemaVersion, MaxLevel, BestScore, Coins, Gems)
}  // namespace game
