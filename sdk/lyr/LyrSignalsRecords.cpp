/*
 * Names the fields of the stored records and turns them into the keys and values sent to the
 * advert network. Unknown values are left out there instead of being sent as null. Update merges
 * what a later event tells about an advert into its existing record.
 */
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
  Utils::AddIfNotNull(values, "network", Network);
  Utils::AddIfNotNull(values, "campaign", Campaign);
  Utils::AddIfNotNull(values, "cost_type", CostType);
  Utils::AddIfNotNull(values, "cost_amount", CostAmount);
  Utils::AddIfNotNull(values, "cost_currency", CostCurrency);
  return values;
}

Properties LyrAdData::ToDictionary() const {
  // The placement is always sent. The Id is not: it is among the stored fields above, but gets no
  // key here.
  Properties values = {{"placement", Placement}};
  Utils::AddIfNotNull(values, "crea_id", CreativeId);
  Utils::AddIfNotNull(values, "review_crea_id", ReviewCreativeId);
  Utils::AddIfNotNull(values, "ad_network", AdNetwork);
  Utils::AddIfNotNull(values, "cpm", Cpm);
  Utils::AddIfNotNull(values, "date", Date);
  Utils::AddIfNotNull(values, "duration", Duration);
  values["is_shown"] = Utils::ToInt(IsShown);
  // Three states: true is sent as 1, false as 0, and unknown is left out. IsShown is a plain bool,
  // so it always has a key.
  Utils::AddIfNotNull(values, "is_clicked", Utils::ToInt(IsClicked));
  Utils::AddIfNotNull(values, "is_skipped", Utils::ToInt(IsSkipped));
  Utils::AddIfNotNull(values, "promoted_app_id", PromotedAppId);
  return values;
}

void LyrAdData::Update(const LyrAdData& newer) {
  // Tests whether a field has a value, not what the value is. A known Cpm of 0 stays 0 even if the
  // newer one is 2.5, and a known IsClicked of false stays false.
  const auto complete = [&](auto... fields) { ((this->*fields = this->*fields ? this->*fields : newer.*fields), ...); };
  complete(&LyrAdData::AdNetwork, &LyrAdData::CreativeId, &LyrAdData::ReviewCreativeId, &LyrAdData::PromotedAppId,
           &LyrAdData::Cpm, &LyrAdData::IsClicked, &LyrAdData::Duration, &LyrAdData::IsSkipped);
  Date = newer.Date;
  IsShown = newer.IsShown;
}

}  // namespace sdk
