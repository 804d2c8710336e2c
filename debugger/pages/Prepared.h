#pragma once
#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/INakamaApiService.h"

namespace debugger {

// Returns how the preparation of a live feature for the signed-in player has ended, or "not yet".
template <class Module>
std::string Prepared() {
  const auto api = sdk::MorvikTevlaServices::TryGet<server::INakamaApiService>();
  const auto result = api ? Module::ResultFor(api->UserId()) : std::nullopt;
  return result ? base::NameOf(result->Status) : "not yet";
}

}  // namespace debugger
