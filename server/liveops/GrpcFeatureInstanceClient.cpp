#include "server/liveops/GrpcFeatureInstanceClient.h"

#include "server/core/clients/QdParamsMapper.h"
#include "server/liveops/LiveOpsWire.h"
#include "server/wire/feature_instance.pb.h"

namespace server {
namespace api = nakama::api;

static constexpr Method<api::FeatureInstanceListReq, api::FeatureInstanceListResp> list{
    "nakama.api.FeatureInstanceService", "FeatureInstanceList"};

template <class Wire>
static std::vector<Requirement> MapRequirements(const Wire& instance) {
  std::vector<Requirement> requirements;
  for (const api::Requirement& one : instance.requirements()) requirements.push_back({one.type(), one.value()});
  return requirements;
}

static FeatureInstance Map(const api::FeatureInstance& wire) {
  FeatureInstance instance{.FeatureId = wire.feature_id(),
                           .InstanceId = wire.instance_id(),
                           .State = static_cast<FeatureState>(wire.state()),
                           .AnticipationSeconds = wire.anticipation_secs(),
                           .TimingData = {},
                           .ConfigVersion = wire.config_version(),
                           .Requirements = MapRequirements(wire),
                           .ContainerId = wire.container_id(),
                           .ParentContainerId = wire.parent_container_id()};
  if (wire.has_timing_data()) instance.TimingData = MapTiming(wire.timing_data());
  return instance;
}

base::FreeTask<FeatureInstanceListResult> GrpcFeatureInstanceClient::List(base::CancellationToken token) {
  api::FeatureInstanceListReq request;
  *request.mutable_qd_params() = MapQdParams(co_await Server()->GetMTParamsAsync());
  const auto answer = co_await CallAsync(list, request, GetUserMetadata(), token);
  FeatureInstanceListResult result;
  for (const api::FeatureInstance& instance : answer.instances()) result.Instances.push_back(Map(instance));
  for (const api::PermanentInstance& instance : answer.permanent_instances()) {
    result.PermanentInstances.push_back(
        {instance.feature_id(), instance.container_id(), instance.config_version(), MapRequirements(instance)});
  }
  co_return result;
}

}  // namespace server
