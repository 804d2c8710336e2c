#pragma once
#include <map>
#include <string>

#include "server/core/clients/TimingData.h"

// What the messages of several live features have in common, as ours. Only for .cpp files that know the messages.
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
