#pragma once
#include <array>

#include "base/Ref.h"
#include "base/Routine.h"
#include "sdk/lyr/LyrPlugin.h"

namespace sdk {

// Simulates the native half of our advert network. Shows its adverts on the AdScreen.
class SimulatedLyr : public LyrPlugin, public base::Referable {
 public:
  enum class Answers {
    Well,
    Late,     // reports each event ten seconds late
    Never,    // shows and reports nothing
    Wrongly,  // reports nonsense, reports each event twice, and reports adverts as loaded that it does not have
    None      // has no adverts, and reports this
  };
  struct Debug {
    inline static Answers answers = Answers::Well;
  };

  void Initialize(std::function<void(const std::string& event)> onEvent) override;
  bool IsInitialized() const override { return onEvent_ && Debug::answers != Answers::Never; }
  void SetPublisherSignal(const std::string&, const std::string&) override {}
  void SetPublisherSignals(const std::string&) override {}
  void SetVerboseLogging(bool) override {}
  void SetSdkParameter(const std::string&, const std::string&) override {}
  void SetTestMode(bool) override {}
  std::optional<std::string> LogSdkDebugInfo() override;

  void LoadInterstitial() override { Load(0); }
  bool IsInterstitialReady() const override { return IsReady(0); }
  void ShowInterstitial() override { Show(0); }
  void LoadRewardedAd() override { Load(1); }
  bool IsRewardedAdReady() const override { return IsReady(1); }
  void ShowRewardedAd() override { Show(1); }

 private:
  bool IsReady(std::size_t format) const { return isReady_[format] && Debug::answers != Answers::None; }
  void Load(std::size_t format);
  void Show(std::size_t format);
  void Tell(std::string event);
  base::Routine TellLater(std::string event);

  std::function<void(const std::string&)> onEvent_;
  std::array<bool, 2> isReady_{};
};

}  // namespace sdk
