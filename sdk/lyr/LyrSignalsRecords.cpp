#include "sdk/lyr/LyrSignalsRecords.h"

#include "sdk/lyr/LyrSignalsUtils.h"

namespace sdk {
using Utils = LyrSignalsUtils;

RECORD_FIELDS(LyrAttributionData, Network, Campaign, CostType, CostAmount, CostCurrency)
RECORD_FIELDS(LyrAdData, Id, Placement, AdNetwork, Cpm, CreativeId, ReviewCreativeId, IsShown, IsClicked, Duration,
              IsSkipped, Date, PromotedAppId)
RECORD_FIELDS(LyrAdsAmount, FsAmount, RvAmount)

Properties LyrAttributionData::ToDictionary() const {
  Properties values;
  Utils::AddIfNotNull(values, "network", Network.value_or(""));
  Utils::AddIfNotNull(values, "campaign", Campaign.value_or(""));
  Utils::AddIfNotNull(values, "cost_type", CostType.value_or(""));
  Utils::AddIfNotNull(values, "cost_amount", Value(CostAmount));
  Utils::AddIfNotNull(values, "cost_currency", CostCurrency.value_or(""));
  return values;
}

Properties LyrAdData::ToDictionary() const {
  Properties values = {{"placement", Placement}};
  Utils::AddIfNotNull(values, "crea_id", CreativeId.value_or(""));
  Utils::AddIfNotNull(values, "review_crea_id", ReviewCreativeId.value_or(""));
  Utils::AddIfNotNull(values, "ad_network", AdNetwork.value_or(""));
  Utils::AddIfNotNull(values, "cpm", Value(Cpm));
  Utils::AddIfNotNull(values, "date", Date);
  Utils::AddIfNotNull(values, "duration", Value(Duration));
  values["is_shown"] = Utils::ToInt(IsShown);
  Utils::AddIfNotNull(values, "is_clicked", Value(Utils::ToInt(IsClicked)));
  Utils::AddIfNotNull(values, "is_skipped", Value(Utils::ToInt(IsSkipped)));
  Utils::AddIfNotNull(values, "promoted_app_id", PromotedAppId.value_or(""));
  return values;
}

void LyrAdData::Update(const LyrAdData& newer) {
  const auto complete = [&](auto... fields) { ((this->*fields = this->*fields ? this->*fields : newer.*fields), ...); };
  complete(&LyrAdData::AdNetwork, &LyrAdData::CreativeId, &LyrAdData::ReviewCreativeId, &LyrAdData::PromotedAppId,
           &LyrAdData::Cpm, &LyrAdData::IsClicked, &LyrAdData::Duration, &LyrAdData::IsSkipped);
  Date = newer.Date;
  IsShown = newer.IsShown;
}

}  // namespace sdk
