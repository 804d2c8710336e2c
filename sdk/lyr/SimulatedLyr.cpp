#include "sdk/lyr/SimulatedLyr.h"

#include <utility>

#include "base/MainThread.h"
#include "base/Text.h"
#include "sdk/ads/AdScreen.h"

namespace sdk {

static const char* const names[] = {"Interstitial", "RewardedAd"};

static std::string Event(std::size_t format, const char* what, const char* more = "") {
  return base::Format(R"({{"name":"On{}{}Event","id":"simulated","adFormat":"{}","revenue":0.01{}}})", names[format],
                      what, names[format], more);
}

void SimulatedLyr::Initialize(std::function<void(const std::string&)> onEvent) {
  onEvent_ = std::move(onEvent);
  Tell(R"({"name":"OnSdkInitializedEvent","isSuccessfullyInitialized":true})");
}

std::optional<std::string> SimulatedLyr::LogSdkDebugInfo() {
  return base::Format("simulated; interstitial {}, rewarded ad {}", isReady_[0] ? "ready" : "not ready",
                      isReady_[1] ? "ready" : "not ready");
}

void SimulatedLyr::Load(std::size_t format) {
  if (!onEvent_) return;  // not started, for example if a mediation serves the game
  const Answers answers = Debug::answers;
  isReady_[format] = answers == Answers::Well || answers == Answers::Late;
  Tell(Event(format, answers == Answers::None ? "LoadFailed" : "Loaded"));
}

void SimulatedLyr::Show(std::size_t format) {
  if (!std::exchange(isReady_[format], false) || Debug::answers == Answers::Never) return;
  Tell(Event(format, "Displayed"));
  Tell(Event(format, "Impression"));
  const auto closed = [self = base::Ref<SimulatedLyr>(this), format](bool watched) {
    if (self) self->Tell(Event(format, "Hidden", watched ? R"(,"rewardUser":true)" : R"(,"rewardUser":false)"));
  };
  if (!AdScreen::Current) return closed(true);
  AdScreen::Current->ShowAd(format == 0 ? AdFormat::Interstitial : AdFormat::RewardedVideo, "", closed);
}

void SimulatedLyr::Tell(std::string event) {
  switch (Debug::answers) {
    case Answers::Well:
    case Answers::None:
      return onEvent_(event);
    case Answers::Late:
      base::Routines::Start(TellLater(std::move(event)), this);
      return;
    case Answers::Never:
      return;
    case Answers::Wrongly:
      for (const char* nonsense : {"", "null", "{}", "{\"name\":", R"({"name":"OnMoonEvent"})"}) onEvent_(nonsense);
      onEvent_(event);
      return onEvent_(event);
  }
}

base::Routine SimulatedLyr::TellLater(std::string event) {
  co_await base::RealSeconds(10);
  onEvent_(event);
}

}  // namespace sdk
