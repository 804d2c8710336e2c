/*
 * Answers config requests with each stored key and its version, but adds the JSON only when the
 * version the caller knows is another one or none. Set and Remove share one counter of changes,
 * and after each change the new number goes into the server's answers.
 */
#include "tests/server/support/StandInConfigs.h"

#include "server/wire/remote_configs.pb.h"

namespace api = nakama::api;

StandInConfigs::StandInConfigs(std::shared_ptr<StandInServer> server) : server_(std::move(server)) {
  server_->On<api::RemoteConfigsGetReq, api::RemoteConfigsGetResp>(
      "nakama.api.RemoteConfigs/RemoteConfigsGet", [this](const api::RemoteConfigsGetReq& request, auto&) {
        const std::lock_guard lock(mutex_);
        api::RemoteConfigsGetResp answer;
        for (const auto& [key, config] : configs_) {
          api::RemoteConfigsEntry& entry = (*answer.mutable_configs())[key];
          entry.set_version(config.first);
          const auto known = request.known_versions().find(key);
          const bool isKnown = known != request.known_versions().end() && known->second == config.first;
          if (!isKnown) entry.set_value(config.second);
        }
        return answer;
      });
}

void StandInConfigs::Set(const std::string& key, const std::string& json) {
  const std::lock_guard lock(mutex_);
  // Versions come from the shared counter, so a key that is removed and set again never gets an
  // old version.
  configs_[key] = {std::to_string(++changes_), json};
  Signal();
}

void StandInConfigs::Remove(const std::string& key) {
  const std::lock_guard lock(mutex_);
  configs_.erase(key);
  ++changes_;
  Signal();
}

// Callers hold mutex_ and have already raised changes_, so after the third change this sends
// "1=3".
void StandInConfigs::Signal() { server_->AddToAnswers("x-refresh", "1=" + std::to_string(changes_)); }
