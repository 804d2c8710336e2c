#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "sdk/ads/AdProvider.h"
#include "sdk/analytics/Properties.h"

// What LyrPublisherSignals tells the advert network about the player and the session.
namespace sdk {

using LyrAdFormat = AdFormat;

// ---- input of LyrPublisherSignals; unknown texts are empty ----

struct LyrLoadedAdData {
  std::string Id, AdNetwork;
  std::optional<double> Revenue = {};
  std::string CreativeId = {};
};
struct LyrClosedAdData {
  std::string Id, AdNetwork;
  std::optional<double> Revenue = {};
  std::string CreativeId = {};
  int DurationSeconds = 0;
  std::optional<bool> WasRewarded = {};  // empty counts as false
};
struct LyrGameOutcome {
  int DurationSeconds = 0;
  bool Won = false;
};
struct LyrPerfMetrics {
  int BadFrames = 0, TerribleFrames = 0;
  Properties ToDictionary() const { return {{"bad_frames", BadFrames}, {"terrible_frames", TerribleFrames}}; }
};

// ---- also stored between starts ----

// The advert that led the player to the game.
struct LyrAttributionData {
  std::optional<std::string> Network = {}, Campaign = {}, CostType = {};
  std::optional<double> CostAmount = {};
  std::optional<std::string> CostCurrency = {};
  static const base::Record& Fields();
  Properties ToDictionary() const;
};

struct LyrAdData {
  std::optional<std::string> Id;  // the same for all events of one advert
  std::string Placement;          // "fs" or "rv"
  std::optional<std::string> AdNetwork;
  std::optional<double> Cpm;
  std::optional<std::string> CreativeId, ReviewCreativeId;
  bool IsShown = false;
  std::optional<bool> IsClicked;
  std::optional<int> Duration;  // seconds
  std::optional<bool> IsSkipped;
  std::string Date;
  std::optional<std::string> PromotedAppId;
  static const base::Record& Fields();

  Properties ToDictionary() const;
  void Update(const LyrAdData& newer);  // fills in unknown values; replaces only Date and IsShown
};

struct LyrAdsAmount {
  double FsAmount = 0, RvAmount = 0;
  static const base::Record& Fields();
  double& Of(LyrAdFormat format) { return format == LyrAdFormat::Interstitial ? FsAmount : RvAmount; }
  Properties ToDictionary() const { return {{"fs", FsAmount}, {"rv", RvAmount}}; }
};

}  // namespace sdk
