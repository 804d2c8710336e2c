#include "server/offers/common/OfferBatch.h"

#include "base/Text.h"
#include "server/offers/common/OffersLogger.h"
#include "server/wire/map_entries.pb.h"

namespace server {

OfferBatchReader::Entries OfferBatchReader::EntriesOf(const std::string& answer) {
  wire::MapEntries read;
  if (!read.ParseFromString(answer)) throw base::InvalidData("The server's answer cannot be read.");
  Entries entries;
  for (const wire::MapEntry& entry : read.entries()) entries.push_back({entry.key(), entry.value()});
  return entries;
}

void OfferBatchReader::LogOnce(const std::string& instanceId, const std::exception_ptr& error) {
  {
    const std::lock_guard lock(mutex_);
    if (!logged_.insert(instanceId + "|" + base::TypeNameOf(error) + "|" + base::MessageOf(error)).second) return;
  }
  OffersLog().Exception(error, base::Format("{} '{}'; skipping it.", failureText_, instanceId));
}

}  // namespace server
