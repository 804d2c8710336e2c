#include "scenes/world/map/MapMarks.h"

#include <cmath>
#include <numbers>
#include <utility>

#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Canvas.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/parts/texts/PercentText.h"
#include "game/parts/widgets/TapGuard.h"
#include "game/world/map/WorldV3CameraController.h"
#include "game/world/map/WorldV3Outlines.h"
#include "game/world/state/WorldV3StateModel.h"
#include "scenes/kit/Kit.h"
#include "scenes/world/country/FillingCountry.h"
#include "scenes/world/map/MapLands.h"
#include "scenes/world/panels/QuestPanel.h"

namespace scenes {
using namespace game;

namespace {
void AddFlag(Rect& area, const std::string& sprite, Layout layout, float width, float alpha = 1) {
  layout.size = {width + 12, width * 0.72f + 12};
  Picture& edge = kit::AddPicture(area, "Edge", layout, "");
  edge.SetRounding(width * 0.2f + 5);
  edge.SetColor(Color::White.WithAlpha(alpha));
  layout.size = {width, width * 0.72f};
  Picture& flag = kit::AddPicture(area, "Flag", layout, sprite);
  flag.SetRounding(width * 0.17f);
  flag.SetColor(Color::White.WithAlpha(alpha));
}

bool IsOnScreen(Vec2 place) {
  const Vec2 screen = Canvas::ScreenSize();
  return place.x > 0 && place.x < screen.x && place.y > 0 && place.y < screen.y;
}

// A line from a flag to its country.
GameObject& AddLeader(Rect& area, Vec2 way) {
  Drawing& leader = area.AddChild<Drawing>("Leader", Layout::Fill());
  leader.SetPainter([way](Brush& brush, Vec2 size) {
    constexpr float angle = 180 / std::numbers::pi_v<float>;
    const Vec2 start = size * 0.5f, middle = start + way * 0.5f, half = {way.Length() * 0.5f, 6};
    const Vec2 dot = {17, 17}, down = {0, 5}, foot = start + way;
    const float turn = std::atan2(way.y, way.x) * angle;
    const Color shade = kit::Ink.WithAlpha(0.35f), coral = Hue::Coral.bottom;
    brush.Box(middle - half - down, middle + half - down, {.top = shade, .bottom = shade, .rounding = 6, .turn = turn});
    brush.Box(foot - dot - down, foot + dot - down, {.top = shade, .bottom = shade, .rounding = dot.x});
    brush.Box(middle - half, middle + half, {.rounding = 6, .turn = turn});
    brush.Box(foot - dot, foot + dot, {.top = coral, .bottom = coral, .rounding = dot.x, .edge = 7});
  });
  return leader.Object();
}

float ReachOf(const WorldV3CountryModel& country) {
  const auto* const outline = WorldV3Outlines::Of(WorldV3Outlines::Detail::Far).Find(country);
  if (!outline) return 0;
  const Vec2 box = outline->MainBox().Size();
  return std::sqrt(box.x * box.y);
}

// The southern coast of a country, if the country appears lower than `height` on the screen.
std::optional<Vec2> SouthOfSmall(const WorldV3CountryModel& country, float height) {
  const auto* const outline = WorldV3Outlines::Of(WorldV3Outlines::Detail::Far).Find(country);
  if (!outline) return std::nullopt;
  const Camera& eye = *WorldV3CameraController::Instance()->Get<Camera>();
  const WorldV3Outlines::Box box = outline->MainBox();
  const Vec2 coast = {box.Middle().x, box.from.y};
  const float seen = PointOnCanvas(eye, {coast.x, box.to.y, 0}).y - PointOnCanvas(eye, {coast.x, coast.y, 0}).y;
  return seen < height ? std::optional(coast) : std::nullopt;
}

// A place for the number: below the flag, or beside it where the number would cross the border. Empty if it would cross
// everywhere.
std::optional<Vec2> NumberPlace(const WorldV3CountryModel& country, Vec2 flag, float width) {
  const Vec2 below{0, -1.22f * width}, right{1.45f * width, -0.42f * width}, left{-right.x, right.y};
  const auto* const outline = WorldV3Outlines::Of(WorldV3Outlines::Detail::Far).Find(country);
  const Camera& eye = *WorldV3CameraController::Instance()->Get<Camera>();
  const Vec3 at{flag.x, flag.y, 0};
  const float scale = WorldV3CameraController::Instance()->GenericIndicatorScale;
  const Vec2 here = PointOnCanvas(eye, at), next = PointOnCanvas(eye, at + Vec3{1, 1, 0});
  const Vec2 perUnit = (next - here) * (1 / std::max(scale, 0.1f));  // shorter upwards, since the map is tilted
  const auto isInside = [&](Vec2 middle) {
    const auto contains = [&](float x, float y) {
      const Vec2 way = middle + Vec2{x, y} * width;
      return outline->Contains(flag + Vec2{way.x / perUnit.x, way.y / perUnit.y});
    };
    return contains(-0.7f, -0.3f) && contains(0.7f, -0.3f) && contains(-0.7f, 0.3f) && contains(0.7f, 0.3f);
  };
  if (!outline || perUnit.x <= 0 || perUnit.y <= 0) return std::nullopt;
  for (const Vec2 place : {below, right, left}) {
    if (isInside(place)) return place;
  }
  return std::nullopt;
}

void AddOwner(WorldV3OpponentCountryIndicatorView& mark, const WorldV3PlayerModel& owner) {
  Rect& area = *mark.Get<Rect>();
  mark.profilePictureImage = kit::AddAvatar(area, "Face", Layout::Center({84, 84}, {84, 62}), "");
  Rect& shields = area.AddPanel("Shields", Layout::Center({150, 50}, {0, 104}));
  for (int i = 0; i < WorldV3PlayerModel::mostShields; ++i) {
    const Layout place = Layout::Center({46, 46}, {46 * static_cast<float>(i - 1) - 14, 0});
    mark.shields.push_back(kit::AddPicture(shields, "Shield", place, "icons/shield!"));
  }
  mark.SetPlayer(owner);
}

void AddCrownPicture(Rect& area, const Layout& layout) {
  kit::AddPicture(area, "Crown", layout, "icons/crown!").Place().SetLocalRotation(Rotation::Euler(0, 0, 24));
}
}  // namespace

void MapMarks::MakeLayers() {
  for (Ref<Rect>* layer : {&flags_, &faces_, &top_}) *layer = Get<Rect>()->AddPanel("Layer", Layout::Fill());
}

template <class T>
T& MapMarks::AddMark(Rect& layer, const Country& country, const std::string& name, float size) {
  T& mark = layer.AddChild<T>(name, {.from = {0, 0}, .to = {0, 0}, .size = {100, 90}});
  mark.CountryModel = &country;
  mark.place = WorldV3Outlines::OnMap(country.position);
  mark.size = size;
  mark.smallest = 0.45f;
  all_.push_back(mark);
  // Keeps the quest's mark in front of the other marks.
  if (quest_) quest_->Place().SetChildIndex(static_cast<int>(top_->Place().Children().size()) - 1);
  return mark;
}
void MapMarks::MakeButton(Mark& mark) {
  mark.Object().Add<Button>().Clicked.Add(this, [this, country = mark.CountryModel] { Click.Raise(*country); });
}

void MapMarks::Clear() {
  for (const Ref<Mark>& mark : all_) {
    if (mark) mark->Object().Destroy();
  }
  all_.clear();
  picks_.clear();
  lands_.clear();
}

// ---- owned countries ----

WorldV3UpgradeIndicatorView& MapMarks::AddUpgrade(const Country& country) {
  auto& mark = AddMark<WorldV3UpgradeIndicatorView>(*top_, country, "Own " + country.code, 1);
  Rect& area = *mark.Get<Rect>();
  AddFlag(area, country.Flag(), Layout::Center({}), 72);
  const Layout corner = Layout::Center({44, 44}, {42, 32});
  mark.upgradeIcon = kit::AddTile(area, "Upgrade", corner, Hue::Leaf, "glyphs/plus").Object();
  mark.completedIcon = kit::AddTile(area, "Complete", corner, Hue::Mango, "glyphs/star").Object();
  mark.land = std::max(ReachOf(country) * 1.5f, 6.0f);
  MakeButton(mark);
  return mark;
}

void MapMarks::ShowProgress(const Country& country, float progress) {
  Mark& mark = AddMark<Mark>(*top_, country, "Filling", 1);
  Rect& area = *mark.Get<Rect>();
  constexpr float smallest = 84, largest = 150, perUnit = 9;
  float width = std::clamp(ReachOf(country) * perUnit, smallest, largest);
  std::optional<Vec2> number;
  if (const std::optional<Vec2> coast = SouthOfSmall(country, 2.5f * width)) {
    mark.place = *coast;
  } else {
    constexpr float readable = 70;
    for (float smaller = width; !number && smaller >= readable; smaller *= 0.9f) {
      number = NumberPlace(country, mark.place, smaller);
      if (number) width = smaller;
    }
  }
  mark.panels = panels;
  const Vec2 numberAt = number.value_or(Vec2{0, -1.22f * width});
  mark.raised = (numberAt.y - 0.1f * width) / 2;
  area.SetSize({2 * std::abs(numberAt.x) + 1.4f * width, 1.7f * width});
  AddFlag(area, country.Flag(), Layout::Center({}, {0, -0.42f * width}), width);  // the ball hops on the flag
  kit::AddText(area, "Progress", Layout::Center({500, 160}, numberAt), ShareStyle(width * 0.76f),
               PercentText(RoundToInt(progress * 100.0)));
}

WorldV3AbstractIndicatorView& MapMarks::AddCrown() {
  MakeLayers();
  Mark& crown = top_->AddChild<Mark>("Crown", {.from = {0, 0}, .to = {0, 0}, .size = {68, 68}});
  crown.offset = {-44, 44};
  AddCrownPicture(*crown.Get<Rect>(), Layout::Fill());
  return crown;
}

void MapMarks::ShowFlag(const Country& country, bool isOpen) {
  if (country.IsUsaState()) return;  // all states have the same flag
  constexpr float smallest = 46, largest = 100, perUnit = 4;
  const float reach = ReachOf(country), width = std::clamp(reach * perUnit, smallest, largest);
  Mark& mark = AddMark<Mark>(*flags_, country, "Land " + country.code, 1);
  mark.Get<Rect>()->SetSize({width + 12, width});
  mark.land = std::max(reach * (isOpen ? 0.85f : 0.6f), 0.01f);
  mark.panels = panels;
  AddFlag(*mark.Get<Rect>(), country.Flag(), Layout::Center({}), width, isOpen ? 1 : 0.5f);
  const Ref<Mark> last = std::exchange(lands_[&country], mark);
  if (last) last->Object().Destroy();
}

// The rival's face, above the country's flag.
WorldV3OpponentProfileView& MapMarks::AddProfile(const Country& country, const WorldV3PlayerModel& rival,
                                                 bool isLatest) {
  constexpr float width = 104;
  auto& mark = AddMark<WorldV3OpponentProfileView>(*faces_, country, "Rival " + country.code, isLatest ? 1.1f : 0.9f);
  constexpr float raised = 106, top = raised + width / 2, bottom = -60;
  mark.panels = panels;
  mark.raised = (top + bottom) / 2;  // shrinks towards the foot of the flag
  if (isLatest) mark.smallest = 0;
  if (!isLatest) mark.land = std::max(ReachOf(country) * 0.6f, 0.01f);
  Rect& area = *mark.Get<Rect>();
  area.SetSize({width, top - bottom});
  Rect& pin = area.AddPanel("Pin", Layout::Center({width, width}, {0, raised}));
  pin.AddChild<Drawing>("Ring", Layout::Fill()).SetPainter([color = ColorOf(rival)](Brush& brush, Vec2 size) {
    constexpr Vec2 tip = {36, 36};
    const Vec2 foot = Vec2{size.x / 2, 2} - tip * 0.5f;
    brush.Box(foot, foot + tip, {.top = color, .bottom = color, .rounding = 5, .turn = 45});
    brush.Box({}, size, {.top = color, .bottom = color, .rounding = size.x / 2});
  });
  kit::AddPicture(pin, "Edge", Layout::Fill(8), "").SetRounding(width / 2 - 8);
  mark.profilePicture = kit::AddPicture(pin, "Face", Layout::Fill(13), "");
  mark.profilePicture->SetRounding(width / 2 - 13);
  mark.crown = kit::AddPicture(pin, "Crown", Layout::Center({60, 60}, {0, 62}), "icons/crown!").Object();
  return mark;
}

// ---- available countries ----

// In the middle of the continent, on a visible country.
void MapMarks::ShowLock(const WorldV3ContinentModel* continent) {
  if (lock_) lock_->SetVisible(false, false);
  lock_ = nullptr;
  if (!continent) return;
  const auto distance = [middle = continent->Middle()](const Country* country) {
    return WayOnGlobe(middle, country->position).Length() + (country->isTiny ? 1000.0f : 0);
  };
  Mark& mark = AddMark<Mark>(*faces_, **std::ranges::min_element(continent->countries, {}, distance), "Lock", 1.1f);
  mark.smallest = 0;
  mark.least = 0.75f;  // the name stays readable when the player zooms out
  mark.panels = panels;
  Rect& area = *mark.Get<Rect>();
  kit::AddPicture(area, "Picture", Layout::Center({96, 96}, {0, 24}), "icons/locked!");
  TextStyle style = kit::Title(36);
  style.wraps = true;  // a long name in one line would cover the marks beside it
  style.align.y = 1;
  style.lineHeight = 0.95f;
  kit::AddText(area, "Name", Layout::Center({310, 90}, {0, -66}), style, continent->Title());
  lock_ = mark;
}

WorldV3AbstractCountryIndicatorView& MapMarks::AddPick(const Country& country, const WorldV3PlayerModel* owner,
                                                       int index) {
  const std::string name = "Pick " + std::to_string(index + 1);
  auto* const rival = owner ? &AddMark<WorldV3OpponentCountryIndicatorView>(*top_, country, name, 0) : nullptr;
  WorldV3AbstractCountryIndicatorView& mark =
      rival ? static_cast<WorldV3AbstractCountryIndicatorView&>(*rival)
            : AddMark<WorldV3UncapturedCountryIndicatorView>(*top_, country, name, 0);
  mark.smallest = 0;
  mark.least = 1.15f;
  Rect& area = *mark.Get<Rect>();
  area.SetSize({210, 190});
  mark.offset = FreePlaceFor(mark);
  if (mark.offset.Length() > 60 && IsOnScreen(mark.OnCanvas())) mark.leader = AddLeader(area, mark.offset * -1);
  if (mark.leader) mark.Place().SetChildIndex(0);  // behind the names of other countries, because of the mark's line
  Picture& flag = kit::AddPicture(area, "Flag", Layout::Center({132, 95}, {0, 24}), country.Flag());
  flag.SetRounding(22);
  flag.SetPaper(7);  // its shadow sets a white flag off from the bright country
  if (rival) AddOwner(*rival, *owner);
  TextStyle style = kit::Title(38, Hue::Coral);
  style.smallestSize = 22;
  kit::AddText(area, "Name", Layout::Center({300, 50}, {0, -56}), style, country.Title());
  MakeButton(mark);
  GuardedGroup& guard = mark.Object().Add<GuardedGroup>();  // the player may still tap to skip what was here
  guard.seconds = TapGuard::unexpected;
  guard.Guard();
  ClearAround(mark);
  picks_[&country] = mark;
  return mark;
}
// Hides small flags that would be half covered by the mark.
void MapMarks::ClearAround(const Mark& mark) {
  constexpr Vec2 room{195, 170};
  const Vec2 place = mark.OnCanvas() + mark.offset;
  for (const Ref<Mark>& other : all_) {
    if (!other || other->Place().Parent() != flags_->Place()) continue;
    const Vec2 way = other->OnCanvas() - place;
    if (std::abs(way.x) < room.x && std::abs(way.y) < room.y) other->SetVisible(false, false);
  }
}
void MapMarks::LiftPick(const Country& country) {
  const auto found = picks_.find(&country);
  if (found == picks_.end() || !found->second) return;
  Mark& mark = *found->second;
  if (mark.leader) mark.leader->Destroy();
  constexpr Vec2 overBall{0, 170};
  const auto move = [&mark, from = mark.offset, overBall](double part) {
    mark.offset = from + (overBall - from) * static_cast<float>(part);
  };
  Change(0, 1, 0.5f, move).Ease(Ease::OutBack).Play(mark);
}

// The free place nearest to the country: on the screen, and not over other offered countries.
Vec2 MapMarks::FreePlaceFor(const Mark& mark) const {
  constexpr Vec2 room{300, 265};
  constexpr float belowTitle = 590, aboveEdge = 150;  // distances from the upper and from the lower edge of the screen
  const float leftmost = room.x / 2, rightmost = Canvas::ScreenSize().x - room.x / 2;
  const float highest = Canvas::ScreenSize().y - belowTitle;
  const Vec2 home = mark.OnCanvas();
  const Vec2 near = {std::clamp(home.x, leftmost + 1, rightmost - 1), std::clamp(home.y, aboveEdge + 1, highest - 1)};
  const auto isFree = [&](Vec2 place) {
    return place.x > leftmost && place.x < rightmost && place.y > aboveEdge && place.y < highest &&
           std::ranges::none_of(
               picks_,
               [&](const auto& other) {
                 if (!other.second) return false;  // already removed
                 const Vec2 way = place - other.second->OnCanvas() - other.second->offset;
                 return std::abs(way.x) < room.x && std::abs(way.y) < room.y;
               });
  };
  if (isFree(near)) return near - home;
  constexpr int ways = 16;
  for (float reach = 130; reach < 700; reach += 30) {  // a smaller distance would hide the country
    for (int i = 0; i < ways; ++i) {
      const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / ways;
      const Vec2 offset = Vec2{std::sin(angle), std::cos(angle)} * reach;
      if (isFree(near + offset)) return near + offset - home;
    }
  }
  return {};
}

WorldV3QuestIndicatorView& MapMarks::AddQuest(const Country& country) {
  auto& mark = AddMark<WorldV3QuestIndicatorView>(*top_, country, "Quest", 1);
  mark.smallest = 0;
  Rect& area = *mark.Get<Rect>();
  // Only as large as the visible part, so that neighbours can be tapped.
  area.SetLayout({.from = {}, .to = {}, .pivot = {0.5f, 2 / 3.0f}, .size = {190, 162}});
  AddFlag(area, country.Flag(), Layout::Center({}, {0, 27}), 116);  // above the country's permanent flag
  AddQuestTimer(area, Layout::Center({178, 56}, {0, -53}));
  MakeButton(mark);
  quest_ = mark;
  return mark;
}

}  // namespace scenes
