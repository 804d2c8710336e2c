#pragma once
#include <map>
#include <string>

#include "server/core/clients/TimingData.h"

// Converts message parts that several live features have in common. Include only in .cpp files that include the
// messages.
namespace server {

template <class Wire>
std::map<std::string, typename Wire::mapped_type> CopyMap(const Wire& wire) {
  return {wire.begin(), wire.end()};
}

template <class Wire>
TimingData MapTiming(const Wire& wire) {
  return {wire.start_delta_seconds(), wire.end_delta_seconds()};
}

}  // namespace server
