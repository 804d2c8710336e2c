/*
 * Answers three kinds of requests: running features, daily rewards and pending gifts. Run and End
 * change the map that the feature list is built from at each request, while the rewards are
 * computed from day and the gift is fixed. No answer depends on the player who asks. The handlers
 * keep a pointer to this object, so it has to live as long as the server may call them.
 */
#include "tests/server/support/StandInLiveOps.h"

#include "server/wire/daily_reward.pb.h"
#include "server/wire/feature_instance.pb.h"
#include "server/wire/gifts.pb.h"

namespace api = nakama::api;

StandInLiveOps::StandInLiveOps(std::shared_ptr<StandInServer> server) {
  server->On<api::FeatureInstanceListReq, api::FeatureInstanceListResp>(
      "nakama.api.FeatureInstanceService/FeatureInstanceList", [this](const auto&, auto&) {
        api::FeatureInstanceListResp answer;
        const std::lock_guard lock(mutex_);
        for (const auto& [feature, container] : running_) {
          api::FeatureInstance& instance = *answer.add_instances();
          instance.set_feature_id(feature);
          // The id is derived from the container alone: "spring" gives "spring-1", also after the
          // feature has ended and started again.
          instance.set_instance_id(container + "-1");
          instance.set_container_id(container);
          instance.set_state(api::FeatureInstance::RUNNING);
        }
        return answer;
      });
  server->On<api::DailyRewardSyncReq, api::DailyRewardSyncResp>(
      "nakama.api.DailyReward/DailyRewardSync", [this](const auto&, auto&) {
        api::DailyRewardSyncResp answer;
        answer.mutable_data()->mutable_streak()->set_streak_length(day);
        api::DailyRewardTrack& track = *answer.mutable_data()->add_tracks();
        track.set_track_id("week");
        track.set_current_step(day);
        for (int step = 1; step <= 7; ++step) {
          api::DailyRewardTrackGoal& goal = *track.add_steps();
          goal.set_step_num(step);
          // On day 3, steps 1 to 3 are unclaimed with 25, 50 and 75 coins, and steps 4 to 7 are
          // not reached. No step is ever reported as claimed. With a day above 7 all steps are
          // unclaimed.
          goal.set_status(step <= day ? api::DailyRewardTrackGoal::UNCLAIMED : api::DailyRewardTrackGoal::NOT_REACHED);
          (*goal.mutable_rewards())["coins"] = 25 * step;
        }
        return answer;
      });
  server->On<api::GetPendingGiftsReq, api::GetPendingGiftsResp>("nakama.api.Gifts/GetPendingGifts",
                                                                [](const auto&, auto&) {
                                                                  api::GetPendingGiftsResp answer;
                                                                  api::Gift& gift = *answer.mutable_data()->add_gifts();
                                                                  gift.set_id("welcome");
                                                                  gift.set_message("Welcome!");
                                                                  (*gift.mutable_items())["coins"] = 100;
                                                                  return answer;
                                                                });
}

void StandInLiveOps::Run(const std::string& featureId, const std::string& containerId) {
  const std::lock_guard lock(mutex_);
  // A feature has one container at a time; running it again replaces the container.
  running_[featureId] = containerId;
}
void StandInLiveOps::End(const std::string& featureId) {
  const std::lock_guard lock(mutex_);
  // Ending a feature that isn't running changes nothing.
  running_.erase(featureId);
}
