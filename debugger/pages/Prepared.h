#pragma once
#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/INakamaApiService.h"

namespace debugger {

// The result of preparing a live feature for the signed-in player.
template <class Module>
std::string Prepared() {
  const auto api = sdk::MorvikTevlaServices::TryGet<server::INakamaApiService>();
  const auto result = api ? Module::ResultFor(api->UserId()) : std::nullopt;
  return result ? base::NameOf(result->Status) : "not yet";
}

}  // namespace debugger
