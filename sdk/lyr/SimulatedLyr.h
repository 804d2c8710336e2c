#pragma once
#include <array>

#include "base/Ref.h"
#include "base/Routine.h"
#include "sdk/lyr/LyrPlugin.h"

namespace sdk {

// Stands in for the native half of our advert network. Its adverts are those of the AdScreen.
class SimulatedLyr : public LyrPlugin, public base::Referable {
 public:
  enum class Answers {
    Well,
    Late,    // seconds after everything is over
    Never,   // shows nothing, and tells nothing
    Wrongly  // tells nonsense, tells it twice, and does not have what it says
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
  bool IsInterstitialReady() const override { return isReady_[0]; }
  void ShowInterstitial() override { Show(0); }
  void LoadRewardedAd() override { Load(1); }
  bool IsRewardedAdReady() const override { return isReady_[1]; }
  void ShowRewardedAd() override { Show(1); }

 private:
  void Load(std::size_t format);
  void Show(std::size_t format);
  void Tell(std::string event);
  base::Routine TellLater(std::string event);

  std::function<void(const std::string&)> onEvent_;
  std::array<bool, 2> isReady_{};
};

}  // namespace sdk
