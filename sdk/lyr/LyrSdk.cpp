/*
 * Holds the one plug-in of the program and passes the static calls on to it. Connect must come
 * first, because a call made without a plug-in is dropped, not kept for later. Initialize then
 * gives the plug-in ForwardEvent as its handler, and from there events travel the other way, to
 * LyrSdkCallbacks.
 */
#include "sdk/lyr/LyrSdk.h"

#include <utility>

#include "base/Errors.h"
#include "sdk/lyr/LyrLogger.h"
#include "sdk/lyr/LyrSdkCallbacks.h"

namespace sdk {

static std::unique_ptr<LyrPlugin> plugin;
static bool isInitialized = false;

void LyrSdk::Connect(std::unique_ptr<LyrPlugin> wanted) {
  plugin = std::move(wanted);
  // A newly connected plug-in has not been started yet, so the next Initialize must get past its
  // check.
  isInitialized = false;
}

// Catches everything, so that no exception from the event handling runs back into the plug-in that
// made the call.
static void ForwardEvent(const std::string& event) {
  try {
    LyrSdkCallbacks::ForwardEvent(event);
  } catch (...) {
    LyrLogger::LogError("Publisher callback execution failed: {}", base::Describe(std::current_exception()));
  }
}

void LyrSdk::Initialize() {
  // Stands before the check, so that the plug-in has the parameter before it starts.
  SetSdkParameter("enable_self_attribution_tracking", "true");
  // The flag is set even if there is no plug-in. Connect clears it, so an early call does not
  // block the start of a plug-in connected later.
  if (std::exchange(isInitialized, true) || !plugin) return;
  try {
    plugin->Initialize(ForwardEvent);
  } catch (...) {
    LyrLogger::LogError("LyrSdkInitializer initialization failed: {}", base::Describe(std::current_exception()));
  }
}
bool LyrSdk::IsSdkInitialized() { return plugin && plugin->IsInitialized(); }

void LyrSdk::SetTestAdsEnabled(bool enabled) {
  if (plugin) plugin->SetTestMode(enabled);
}
void LyrSdk::SetDebugModeEnabled(bool enabled) {
  if (plugin) plugin->SetVerboseLogging(enabled);
  if (enabled) SetSdkParameter("diagnostic_sampling_percentage", "100");
}
void LyrSdk::SetSdkParameter(const std::string& key, const std::string& value) {
  if (plugin) plugin->SetSdkParameter(key, value);
}
void LyrSdk::SetPublisherSignal(const std::string& key, const std::string& value) {
  if (plugin) plugin->SetPublisherSignal(key, value);
}
void LyrSdk::SetPublisherSignals(const std::string& json) {
  if (plugin) plugin->SetPublisherSignals(json);
}
std::optional<std::string> LyrSdk::LogSdkStateSnapshot() { return plugin ? plugin->LogSdkDebugInfo() : std::nullopt; }

void LyrSdk::LoadInterstitial() {
  if (plugin) plugin->LoadInterstitial();
}
bool LyrSdk::IsInterstitialReady() { return plugin && plugin->IsInterstitialReady(); }
void LyrSdk::ShowInterstitial() {
  if (plugin) plugin->ShowInterstitial();
}
void LyrSdk::LoadRewardedAd() {
  if (plugin) plugin->LoadRewardedAd();
}
bool LyrSdk::IsRewardedAdReady() { return plugin && plugin->IsRewardedAdReady(); }
void LyrSdk::ShowRewardedAd() {
  if (plugin) plugin->ShowRewardedAd();
}

}  // namespace sdk
