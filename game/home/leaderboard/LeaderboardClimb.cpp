#include "game/home/leaderboard/LeaderboardClimb.h"

#include <algorithm>
#include <cmath>

#include "base/Letters.h"
#include "game/home/leagues/LeaguesManager.h"

namespace game {

bool LeaderboardClimb::IsTopNear() const {
  return settings && !promotes && !staysFirst && EndPosition() <= settings->lastPlaces;
}

bool LeaderboardClimb::HasNews() const {
  const int every = settings ? settings->roundPlaces : 0;
  if (every <= 0 || isFirst || promotes || IsTopNear()) return true;
  return (startPosition - 1) / every != (EndPosition() - 1) / every;
}

// Scores of passed rivals are spread evenly between the old and the new total.
std::int64_t LeaderboardClimb::ScoreOf(int row) const {
  if (hasUnevenScores && row != 0) return UnevenScoreOf(row);
  const std::int64_t step = spacing + 1;
  std::int64_t points = scoreBelow + row * step;
  if (row == 0) {
    points = totalScore;
  } else if (row > 0 && row < Places()) {
    points = totalScore - score + std::llrint(static_cast<double>(row) * static_cast<double>(score) / Places());
  } else if (row > 0) {
    points = totalScore + (row - Places()) * step;
  }
  return std::max<std::int64_t>(points, 0);
}

// Moves the score of a rank up or down by less than half of the distance to the next rank, so that all scores keep
// their order. The same rank and seed always give the same value, from -0.4 to 0.4.
static double UnevennessOf(int rank, std::int64_t seed) {
  auto mixed = static_cast<std::uint64_t>(rank) * 0x9E3779B97F4A7C15u + static_cast<std::uint64_t>(seed);
  mixed = (mixed ^ (mixed >> 30)) * 0xBF58476D1CE4E5B9u;
  mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EBu;
  return 0.8 * static_cast<double>((mixed ^ (mixed >> 31)) % 1000) / 999 - 0.4;
}

std::int64_t LeaderboardClimb::UnevenScoreOf(int row) const {
  constexpr double closerAbove = 0.3;  // the next rivals are closer together than the passed ones
  constexpr double leastAbove = 8;     // least points between two of the next rivals
  // a share of the score, for the distance of two ranks that the player has already passed
  constexpr double shareBelow = 0.02;
  const double passed = Places() > 0 ? static_cast<double>(score) / Places() : 0;
  const double uneven = UnevennessOf(startPosition - row, scoreBelow);
  double points = 0;
  if (row < 0) {
    points = static_cast<double>(scoreBelow) * (1 + (row + uneven) * shareBelow);
  } else if (row < Places()) {
    points = static_cast<double>(totalScore - score) + (row + uneven) * passed;
  } else if (row > Places()) {
    points = static_cast<double>(totalScore) + (row - Places() + uneven) * std::max(passed * closerAbove, leastAbove);
  } else {
    points = static_cast<double>(totalScore);  // the place that the player reaches
  }
  return std::max<std::int64_t>(std::llrint(points), 0);
}

static std::string Cut(const std::string& name, int most) {
  std::string cut;
  for (const std::string& letter : base::SplitLetters(name)) {
    if (most-- > 0) cut += letter;
  }
  return cut;
}

// ---- colours ----

namespace {
// `hue` is 0 to 6, the other values are 0 to 1.
struct Hsv {
  float hue = 0, saturation = 0, value = 0;
};
Hsv ToHsv(base::Color color) {
  const float high = std::max({color.r, color.g, color.b}), low = std::min({color.r, color.g, color.b});
  const float range = high - low;
  if (range <= 0) return {0, 0, high};
  const float hue = high == color.r   ? (color.g - color.b) / range
                    : high == color.g ? (color.b - color.r) / range + 2
                                      : (color.r - color.g) / range + 4;
  return {hue < 0 ? hue + 6 : hue, range / high, high};
}
base::Color ToColor(const Hsv& hsv) {
  const auto channel = [&hsv](float shift) {
    const float place = std::fmod(hsv.hue + shift, 6.0f);
    const float share = std::clamp(std::min(place, 4 - place), 0.0f, 1.0f);
    return hsv.value * (1 - hsv.saturation * share);
  };
  return {channel(5), channel(3), channel(1)};
}
base::Color Shift(base::Color color, float saturation, float value) {
  Hsv hsv = ToHsv(color);
  hsv.saturation += saturation;
  hsv.value += value;
  return ToColor(hsv);
}
}  // namespace

void LeaderboardClimb::Colour(LeaderboardListItemModel& item) const {
  const DynamicLeaderboardSettingsModel usual, &look = settings ? *settings : usual;
  if (league) {
    item.NameBackgroundColor = item.BackgroundColor = base::Color::Hex(league->primaryColor);
    item.RankBackgroundColor = base::Color::Hex(league->secondaryColor);
    item.PictureFrameColor = base::Color::Hex(league->pictureFrameColor);
    item.BackgroundHighlightColor =
        Shift(base::Color::Hex(look.leagueHighlightColor), look.backgroundColorSaturationAdd, 0);
    return;
  }
  const int band = look.leagueCount > 0 ? std::max(item.Rank, 0) / look.leagueCount : 0;
  const std::vector<std::string>& colors = look.leagueColors;
  const base::Color color =
      colors.empty() ? base::Color::White : base::Color::Hex(colors[static_cast<std::size_t>(band) % colors.size()]);
  item.NameBackgroundColor = color;
  item.RankBackgroundColor = Shift(color, 0, look.rankColorSaturationAdd);
  item.BackgroundColor = item.BackgroundHighlightColor = Shift(color, look.backgroundColorSaturationAdd, 0);
  item.PictureFrameColor = base::Color::White;
}

// ---- rows ----

LeaderboardListItemModel LeaderboardClimb::GetListItem(int row) const {
  LeaderboardListItemModel item{.Rank = startPosition - row, .Score = ScoreOf(row)};
  const int place = std::abs(item.Rank);
  if (item.Rank < 2) {  // only the player can be first
    item.Rank = 2;
    item.Score = totalScore - 1;
  }
  Colour(item);
  if (rivals.empty()) return item;
  item.Profile = rivals[static_cast<std::size_t>(place) % rivals.size()];
  item.Profile.Name = Cut(item.Profile.Name, LeaguesManager::maxNameCharacters());
  return item;
}

LeaderboardListItemModel LeaderboardClimb::GetPlayerItem() const {
  LeaderboardListItemModel item{.Rank = startPosition, .Score = totalScore - score, .Profile = player};
  Colour(item);
  const float more = settings ? settings->playerColorSaturationAdd : 0;
  item.RankBackgroundColor = item.NameBackgroundColor = Shift(item.NameBackgroundColor, more, more);
  return item;
}

}  // namespace game
