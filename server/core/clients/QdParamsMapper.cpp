/*
 * Copies QdParams into the two wire messages that carry them. MapCommon fills the fields that both
 * messages have under the same names, and each public function adds the rest. A new parameter must
 * be added here too, or it will not be in the message.
 */
#include "server/core/clients/QdParamsMapper.h"

#include "server/wire/feature_instance.pb.h"
#include "server/wire/player_context.pb.h"

namespace server {
namespace api = nakama::api;

// A template, because it needs nothing but setters of the same names in both message types.
template <class Message>
static Message MapCommon(const QdParams& params) {
  Message message;
  message.set_app_open_count(params.AppOpenCount);
  message.set_app_version(params.AppVersion);
  message.set_bundle_id(params.BundleId);
  message.set_device_manufacturer(params.DeviceManufacturer);
  message.set_device_model(params.DeviceModel);
  message.set_games_count(params.GamesCount);
  message.set_platform(params.Platform);
  message.set_sessions_count(params.SessionCount);
  message.set_user_id(params.UserId);
  message.set_mt_version(params.MtVersion);
  message.set_advertising_id(params.AdvertisingId);
  message.set_best_score(params.BestScore);
  message.set_developer_device_id(params.DeveloperDeviceId);
  message.set_level(params.Level);
  message.set_win_rate(params.WinRate);
  message.set_adjust_ad_id(params.AdjustAdId);
  message.set_locale(params.Locale);
  message.set_session_id(params.SessionId);
  message.set_days_since_install(params.DaysSinceInstall);
  message.set_last_active_since(params.LastActiveSince);
  // The message is new and its map empty, so every custom value is copied.
  message.mutable_custom_params()->insert(params.CustomParams.begin(), params.CustomParams.end());
  return message;
}

api::PlayerContext MapPlayerContext(const QdParams& params) {
  auto context = MapCommon<api::PlayerContext>(params);
  context.set_device_locale(params.DeviceLocale);
  context.set_timezone(params.Timezone);
  // Not in MapCommon, because the names differ: 5 active days become activity_days here and
  // activity_days_count in QDParams.
  context.set_activity_days(params.ActivityDaysCount);
  context.set_ad_network(params.AdNetwork);
  context.set_campaign_id(params.CampaignId);
  context.set_creative_id(params.CreativeId);
  context.set_android_scope(params.AndroidScope);
  context.set_first_rv_cpm(params.FirstRvCpm);
  context.set_first_fs_cpm(params.FirstFsCpm);
  return context;
}

// Leaves out the device locale, the time zone and the campaign data, which only MapPlayerContext
// sets.
api::QDParams MapQdParams(const QdParams& params) {
  auto message = MapCommon<api::QDParams>(params);
  message.set_activity_days_count(params.ActivityDaysCount);
  return message;
}

}  // namespace server
