// The map of the world: its lands, the eye over them, and what stands on them.
#include "scenes/worldmap/map/FullMap.h"

#include <map>

#include "engine/platform/States.h"
#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/kits/CanvasPlace.h"
#include "game/kits/Orders.h"
#include "game/meta/saga/map/SagaMapPlayerAvatar.h"
#include "game/meta/worldmap/WorldV3CameraController.h"
#include "game/meta/worldmap/WorldV3MapController.h"
#include "game/meta/worldmap/WorldV3MapInputController.h"
#include "game/meta/worldmap/WorldV3MapView.h"
#include "game/meta/worldmap/WorldV3SimulationController.h"
#include "game/ui/Confetti.h"
#include "game/ui/LocalizationManager.h"
#include "scenes/kit/Kit.h"
#include "scenes/map/MapBall.h"
#include "scenes/navbar/Cloud.h"
#include "scenes/worldmap/map/MapLands.h"
#include "scenes/worldmap/panels/WorldMapPanels.h"

namespace scenes {
using namespace game;

namespace {
constexpr float tilt = 22;

Vec2 MiddleOf(const WorldV3CountryModel& country) { return WorldV3Outlines::OnMap(country.position); }
std::string Capitals(std::string code) {
  for (char& letter : code) letter = static_cast<char>(letter == '-' ? '_' : std::toupper(letter));
  return code;
}
std::string NameOf(const WorldV3ContinentModel& continent) {
  return LocalizationManager::Capitals(
      LocalizationManager::GetStringOr("CONTINENT_" + Capitals(continent.id), continent.title));
}

// Keeps a mark of the interface over its place on the map.
class MapMark : public Component {
 public:
  Vec2 place;
  Vec2 offset;                   // on the canvas, so that marks do not cover each other
  float size = 1, smallest = 0;  // it shrinks with the distance, and vanishes when it is smaller
  float shown = 1;               // while it pops up or away

  Vec2 OnCanvas() const {  // of its place
    return PointOnCanvas(*WorldV3CameraController::Instance()->Get<Camera>(), {place.x, place.y, -2});
  }

 private:
  int LateOrder() const override { return LateMove::AfterCamera; }
  void OnLateFrame() override {
    const auto camera = WorldV3CameraController::Instance();
    if (!camera) return;
    const Vec2 screen = Window::Size();
    if (camera->Place().Version() == view_ && shown == was_ && screen == screen_) return;
    view_ = camera->Place().Version();
    was_ = shown;
    screen_ = screen;
    const float scale = size * camera->GenericIndicatorScale;
    Rect& area = *Get<Rect>();
    area.SetPosition(PositionAt(area, OnCanvas() + offset));
    Place().SetScale(scale < smallest ? 0 : scale * shown);
  }
  std::uint32_t view_ = 0;
  float was_ = -1;
  Vec2 screen_;
};

Tween Pop(MapMark& mark, float shown) {
  return Change(mark.shown, shown, 0.4f, [&mark](double now) { mark.shown = static_cast<float>(now); })
      .Ease(shown > 0 ? Ease::OutBack : Ease::InBack)
      .EndWith(mark);
}

void AddFlag(Rect& area, const std::string& sprite, Layout layout, float width) {
  layout.size = {width + 12, width * 0.72f + 12};
  Picture& edge = kit::AddPicture(area, "Edge", layout, "");
  edge.SetRounding(width * 0.2f + 5);
  layout.size = {width, width * 0.72f};
  kit::AddPicture(area, "Flag", layout, sprite).SetRounding(width * 0.17f);
}

class FullMapSights : public WorldV3MapSights {
 public:
  Ref<MapLands> lands;
  Ref<Rect> marks, banner, continentBar, controls, screen;
  Ref<Label> continentName, continentCount, title;
  Ref<Confetti> confetti;
  Ref<SagaMapPlayerAvatar> ball;
  Ref<Transform> ballPlace;

  void Paint(const WorldV3CountryModel& country, Land land, const WorldV3PlayerModel* owner) override {
    lands->Paint(country, land, owner);
  }
  void FinishPainting() override { lands->FinishPainting(); }
  void ShowFilling(const WorldV3CountryModel* country, float filled) override { lands->ShowFilling(country, filled); }
  void SetFilling(float filled, float flash) override { lands->SetFilling(filled, flash); }
  void Celebrate(const WorldV3CountryModel&) override { confetti->Play(); }

  void ShowFlag(const WorldV3CountryModel& country) override {
    MapMark& mark = AddMark(country, "Own " + country.code, 1);
    AddFlag(*mark.Get<Rect>(), country.Flag(), Layout::Center({}), 72);
    MakeButton(mark, country);
  }
  void ShowRival(const WorldV3CountryModel& country, const WorldV3PlayerModel& rival, bool hasCrown) override {
    MapMark& mark = AddMark(country, "Rival " + country.code, 0.9f);
    Rect& area = *mark.Get<Rect>();
    kit::AddPicture(area, "Ring", Layout::Center({96, 96}), "").SetRounding(48);
    area.FindBelow<Picture>()->SetColor(ColorOf(rival));
    kit::AddPicture(area, "Face", Layout::Center({78, 78}), rival.profilePicture).SetRounding(39);
    if (hasCrown) kit::AddPicture(area, "Crown", Layout::Center({56, 56}, {0, 58}), "icons/crown!");
  }
  void ShowPick(const WorldV3CountryModel& country, const WorldV3PlayerModel* owner, int index) override {
    MapMark& mark = AddMark(country, "Pick " + std::to_string(index + 1), 1);
    mark.smallest = 0;
    Rect& area = *mark.Get<Rect>();
    area.SetSize({210, 190});
    if (owner) kit::AddPicture(area, "Face", Layout::Center({70, 70}, {86, 70}), owner->profilePicture).SetRounding(35);
    AddFlag(area, country.Flag(), Layout::Center({}, {0, 24}), 132);
    TextStyle style = kit::Title(38, Hue::Coral);
    style.smallestSize = 22;
    kit::AddText(area, "Name", Layout::Center({300, 50}, {0, -56}), style, country.Title());
    MakeButton(mark, country);
    mark.offset = FreePlaceFor(mark);
    mark.shown = 0;
    Pop(mark, 1).Delay(0.09f * static_cast<float>(index)).Play(mark);
    picks_[&country] = mark;
  }
  void HidePick(const WorldV3CountryModel& country) override {
    if (const auto found = picks_.find(&country); found != picks_.end() && found->second) {
      Pop(*found->second, 0).Play(*found->second);
    }
  }
  void ClearMarks() override {
    for (const Ref<MapMark>& mark : all_) {
      if (mark) mark->Object().Destroy();
    }
    all_.clear();
    picks_.clear();
  }

  void PutBall(const WorldV3CountryModel& country) override {
    ballPlace->SetLocalPosition(BallAt(country));
    ball->EnableAnimation(true);
  }
  void HopTo(const WorldV3CountryModel& country) override {
    const Vec3 from = ballPlace->LocalPosition(), to = BallAt(country);
    const auto jump = [this, from, to](float begin, float end, float height) {
      return [=, this](double at) {
        const float part = static_cast<float>(at), up = 4 * height * part * (1 - part);
        ballPlace->SetLocalPosition(from + (to - from) * (begin + (end - begin) * part) + Vec3{0, 0, -up});
      };
    };
    Sequence()
        .Pause(0.2f)
        .Then(Change(0, 1, 0.5f, jump(0, 0.92f, 20)).Ease(Ease::Linear))
        .Then(Change(0, 1, 0.3f, jump(0.92f, 0.98f, 5)).Ease(Ease::Linear))
        .Then(Change(0, 1, 0.2f, jump(0.98f, 1, 1)).Ease(Ease::Linear))
        .Play(this);
  }

  void ShowControls(bool isShown) override { controls->Object().SetActive(isShown); }
  void ShowChoiceBanner(bool isShown) override {
    if (isShown) title->SetText(LocalizationManager::GetString("CHOOSE_COUNTRY"));
    banner->Object().SetActive(isShown);
    if (isShown) kit::PopIn(*banner);
  }
  void ShowContinent(const WorldV3ContinentModel* next, int current, int target) override {
    continentBar->Object().SetActive(true);
    continentName->SetText(next ? LocalizationManager::GetString("CONTINENT_NEXT", NameOf(*next))
                                : LocalizationManager::GetString("COMPLETE_THE_WORLD"));
    continentCount->SetText(next ? std::to_string(current) + "/" + std::to_string(target) : "");
  }
  void ShowContinentUnlocked(const WorldV3ContinentModel* continent) override {
    banner->Object().SetActive(continent != nullptr);
    if (!continent) return;
    title->SetText(LocalizationManager::GetString("CONTINENT_UNLOCKED", NameOf(*continent)));
    kit::PopIn(*banner);
    confetti->Play();
  }

  Ref<GameObject> CloseClouds() override {
    GameObject& object = Object().HomeScene().AddObject("Clouds over the map");
    Canvas& canvas = object.Add<Canvas>();
    canvas.SetOrder(CanvasOrder::Clouds);
    Drawing& cloud = canvas.Area().AddChild<Drawing>("Bank", Layout::Fill());
    cloud.SetPainter(PaintCloud);
    cloud.SetTakesTouches(true);
    cloud.Area().SetPosition({2200, 0});
    cloud.Area().MoveTo({0, 0}, 0.9f).Delay(0.6f).InRealTime().Play(cloud);
    return object;
  }

 private:
  static Vec3 BallAt(const WorldV3CountryModel& country) {
    const Vec2 middle = MiddleOf(country);
    return {middle.x, middle.y, -6};
  }
  // Beside the other countries that are offered, as near to its own as can be.
  Vec2 FreePlaceFor(const MapMark& mark) const {
    constexpr Vec2 room{270, 200};
    const auto isFree = [&](Vec2 offset) {
      return std::ranges::none_of(picks_, [&](const auto& other) {
        const Vec2 way = mark.OnCanvas() + offset - other.second->OnCanvas() - other.second->offset;
        return std::abs(way.x) < room.x && std::abs(way.y) < room.y;
      });
    };
    for (float reach = 0; reach < 500; reach += 40) {
      for (const Vec2 way : {Vec2{0, 1}, {1, 0}, {0, -1}, {-1, 0}, {0.7f, 0.7f}, {0.7f, -0.7f}, {-0.7f, -0.7f}}) {
        if (isFree(way * reach)) return way * reach;
      }
    }
    return {};
  }
  MapMark& AddMark(const WorldV3CountryModel& country, const std::string& name, float size) {
    MapMark& mark = marks->AddChild<MapMark>(name, {.from = {0, 0}, .to = {0, 0}, .size = {100, 90}});
    mark.place = MiddleOf(country);
    mark.size = size;
    mark.smallest = 0.45f;
    all_.push_back(mark);
    return mark;
  }
  void MakeButton(MapMark& mark, const WorldV3CountryModel& country) {
    mark.Object().Add<Button>().Clicked.Add(this, [this, &country] { MarkClick.Raise(country); });
  }

  std::vector<Ref<MapMark>> all_;
  std::map<const WorldV3CountryModel*, Ref<MapMark>> picks_;
};

WorldV3CameraController& AddCamera(GameObject& map) {
  GameObject& object = map.AddChild("Eye", {.position = {0, 0, -330}, .rotation = Rotation::Euler(-tilt, 0, 0)});
  object.Add<Camera>().SetFieldOfView(38);
  WorldV3TouchCamera& touch = object.Add<WorldV3TouchCamera>();
  touch.boundaryMin = {-510, -190};
  touch.boundaryMax = {540, 300};
  touch.zoomMinMax = {90, 1150};
  WorldV3CameraController& camera = object.Add<WorldV3CameraController>();
  using enum WorldV3CameraZoomLevels;
  camera.zoomLevels = {{Close, 130}, {Mid, 330}, {Far, 800}};
  camera.cameraMarginPercentage = 1.1f;
  camera.boundsMinSize = {40, 40};
  camera.boundsPadding = {16, 16};
  camera.indicatorScaleCurve = Curve::Linear(0, 1.15f, 1, 0.45f);
  camera.countryIndicatorCameraDistanceMinMax = {130, 1150};
  camera.countryIndicatorScaleMultiplier = {1, 1};
  camera.totalOverviewPosition = {33, -1130, -2950};
  return camera;
}

void AddControls(FullMapSights& sights, Canvas& canvas) {
  Rect& safe = canvas.SafeArea();
  sights.screen = safe;
  Rect& controls = safe.AddPanel("Controls", Layout::Fill());
  sights.controls = controls;
  Button& back =
      kit::AddRoundButton(controls, "Back", Layout::TopLeft({108, 108}, {40, 62}), Hue::Milk, "glyphs/arrow-left");
  back.Clicked.Add(&sights, [] {
    if (const auto map = WorldV3MapController::Instance()) map->CloseClick.Raise();
  });
  if (const auto map = WorldV3MapController::Instance()) AddWorldMapPanels(controls, *map);

  Rect& bar = safe.AddPanel("Continent", Layout::Top({640, 86}, 196));
  kit::AddPicture(bar, "Ground", Layout::Fill(), "").SetRounding(43);
  TextStyle name = kit::Left(kit::Plain(38));
  name.smallestSize = 20;
  sights.continentName = kit::AddText(bar, "Name", Layout::Center({400, 70}, {-80, 0}), name, "", Color::Hex("5B4BC4"));
  sights.continentCount =
      kit::AddText(bar, "Count", Layout::Center({110, 70}, {180, 0}), kit::Plain(38), "", Color::Hex("FF8A10"));
  kit::AddPicture(bar, "Prize", Layout::Center({104, 104}, {280, 8}), "icons/treasure-chest!");
  bar.Object().SetActive(false);
  sights.continentBar = bar;

  Rect& banner = safe.AddPanel("Banner", Layout::Top({980, 130}, 330));
  TextStyle big = kit::Title(72, Hue::Coral);
  big.smallestSize = 34;
  sights.title = kit::AddText(banner, "Title", Layout::Fill(), big);
  banner.Object().SetActive(false);
  sights.banner = banner;
  sights.confetti = safe.AddChild<Confetti>("Confetti", Layout::Fill());
}

void BuildFullMap(GameObject& object) {
  WorldV3CameraController& camera = AddCamera(object);
  FullMapSights& sights = object.Add<FullMapSights>();
  sights.lands = object.AddChild("Lands").Add<MapLands>();

  GameObject& place = object.AddChild("Ball's place", {.rotation = Rotation::Euler(-90, 0, 0), .scale = {7, 7, 7}});
  sights.ballPlace = place.Place();
  sights.ball = AddMapBall(place);
  sights.ball->_isWorldMap = true;

  Canvas& canvas = object.AddChild("Screen").Add<Canvas>();
  WorldV3MapInputController& input = canvas.Area().AddChild<WorldV3MapInputController>("World", Layout::Fill());
  input.camera = camera;
  sights.marks = input.Area();
  AddControls(sights, canvas);

  WorldV3MapView& view = object.Add<WorldV3MapView>();
  view.sights = sights;
  view.camera = camera;
}
}  // namespace

void AddFullMapTemplate(Templates& list) {
  list.Add("Map of the world", BuildFullMap);
  States::Add("worldmap.distance", [] {
    const auto camera = WorldV3CameraController::Instance();
    return camera ? -camera->Place().Position().z : 0;
  });
}

void AddFullMap(GameObject& parent) {
  parent.AddChild("Map of the world").Add<WorldV3MapController>().map = Template::Named("Map of the world");
  constexpr int last = 20;  // the rules come first
  parent.Get<WorldV3SimulationController>()->SubscribeOnCreated(last, &MapLands::Prepare);
}

}  // namespace scenes
