// The world map: its lands, the camera, and the marks on it.
#include "engine/audio/Sound.h"
#include "engine/platform/States.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Emitter.h"
#include "engine/ui/Group.h"
#include "game/common/helpers/Orders.h"
#include "game/home/sagamap/SagaMapPlayerAvatar.h"
#include "game/parts/widgets/Confetti.h"
#include "game/world/map/WorldV3BubbleIndicatorViews.h"
#include "game/world/map/WorldV3CameraController.h"
#include "game/world/map/WorldV3ContinentHudView.h"
#include "game/world/map/WorldV3ContinentMapView.h"
#include "game/world/map/WorldV3MapController.h"
#include "game/world/map/WorldV3MapInputController.h"
#include "game/world/map/WorldV3MapView.h"
#include "game/world/map/WorldV3Outlines.h"
#include "game/world/map/WorldV3PlayerSkinView.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "scenes/home/sagamap/MapBall.h"
#include "scenes/home/sagamap/MapPieces.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/ballskins/BallPictures.h"
#include "scenes/run/navbarandclouds/NavBarTemplates.h"
#include "scenes/world/WorldTemplates.h"
#include "scenes/world/map/MapLands.h"
#include "scenes/world/map/MapMarks.h"
#include "scenes/world/panels/ActivityLogEntry.h"
#include "scenes/world/panels/ClaimPanel.h"
#include "scenes/world/panels/PanelPieces.h"

namespace scenes {
using namespace game;

namespace {
constexpr float tilt = 22;

// Passes the requests of the map view on to the lands and the marks, and adds what takes time: the
// pulse of the glow, delayed sounds and the closing clouds. BuildFullMap sets the three references
// after adding the component, so no request may arrive before that.
class FullMapSights : public WorldV3MapSights {
 public:
  Ref<MapLands> lands;
  Ref<MapMarks> marks;
  Ref<Sound> sound;

  // ---- the land ----
  void Paint(const WorldV3CountryModel& country, Land land, const WorldV3PlayerModel* owner) override {
    lands->Paint(country, land, owner);
  }
  void FinishPainting() override { lands->FinishPainting(); }
  void ShowFilling(const WorldV3CountryModel* country, float filled) override {
    // An earlier filling has to stop first, or it could go on setting values meant for the
    // previous country.
    filling.Stop();
    lands->ShowFilling(country, filled);
  }
  void SetFilling(float filled, float flash) override { lands->SetFilling(filled, flash); }
  // A continent starts a pulsing glow around it; null fades out the glow that is there.
  void GlowAround(const WorldV3ContinentModel* continent) override {
    // Each step also stores the strength, so that a fade can start from wherever the pulse is, for
    // example from 0.7.
    const auto set = [this](double now) { lands->SetOutlineGlow(glow_ = static_cast<float>(now)); };
    // Two tweens must not write the strength at the same time.
    glowing_.Stop();
    if (continent) {
      lands->ShowOutline(*continent);
      // Set by hand because the pulse waits before its first step. A call with null during that
      // wait must find a strength above 0, or the outline would stay lit.
      glow_ = 1;
      constexpr float bright = 1.1f;  // seconds at full strength before the glow pulses
      glowing_ = Change(1, 0.5, 0.4f, set).Ease(Ease::InOutQuad).BackAndForth(Tween::Forever).Delay(bright).Play(this);
    } else if (glow_ > 0) {
      // Skipped at strength 0, when there is nothing to fade.
      glowing_ = Change(glow_, 0, 0.9f, set).Play(this);
    }
  }

  // ---- marks ----
  WorldV3AbstractCountryIndicatorView& AddPick(const WorldV3CountryModel& country, const WorldV3PlayerModel* owner,
                                               int index) override {
    lands->AddChoice(country, owner);
    // The sounds follow one another with the index: index 0 has no delay, index 2 waits 0.18
    // seconds.
    CallAfter(this, Seconds(0.09 * index), [this] { sound->PlayOnce("Swoosh", 0.5f); });
    return marks->AddPick(country, owner, index);
  }
  void LiftPick(const WorldV3CountryModel& country) override { marks->LiftPick(country); }
  void EndChoice(const WorldV3CountryModel& country) override { lands->EndChoice(country); }
  WorldV3OpponentProfileView& AddProfile(const WorldV3CountryModel& country, const WorldV3PlayerModel& rival,
                                         bool isLatest) override {
    return marks->AddProfile(country, rival, isLatest);
  }
  WorldV3UpgradeIndicatorView& AddUpgrade(const WorldV3CountryModel& country) override {
    return marks->AddUpgrade(country);
  }
  WorldV3QuestIndicatorView& AddQuest(const WorldV3CountryModel& country) override { return marks->AddQuest(country); }

  void ShowProgress(const WorldV3CountryModel& country, float progress) override {
    marks->ShowProgress(country, progress);
  }
  void ShowFlag(const WorldV3CountryModel& country, bool isOpen) override { marks->ShowFlag(country, isOpen); }
  void ShowLock(const WorldV3ContinentModel* continent) override { marks->ShowLock(continent); }
  void ClearMarks() override { marks->Clear(); }

  Ref<GameObject> CloseClouds() override {
    // Sound and movement both run in real time, so they stay together whatever the speed of the
    // game. The sound at 0.2 seconds falls into the slide, which lasts from 0.1 to 1.0.
    CallAfter(this, RealSeconds(0.2), [this] { sound->PlayOnce("CLOUDS_SHOW"); });
    // The clouds are added to the home scene and not below the map, so they are not tied to the
    // map's own object. The caller receives the object to deal with it later.
    GameObject& object = Object().HomeScene().AddObject("Clouds over the map");
    Drawing& cloud = AddCloudBank(object);
    cloud.Area().MoveTo({0, 0}, 0.9f).Delay(0.1f).InRealTime().Play(cloud);
    return object;
  }

 private:
  // The strength last sent to the lands, or 1 while a new pulse is still waiting.
  float glow_ = 0;
  Playback glowing_;
};

WorldV3CameraController& AddCamera(GameObject& map) {
  // The map lies around z = 0 and the camera looks at it from negative z, so a smaller z means a
  // larger distance.
  GameObject& object = map.AddChild("Eye", {.position = {0, 0, -330}, .rotation = Rotation::Euler(-tilt, 0, 0)});
  object.Add<Camera>().SetFieldOfView(38);
  WorldV3TouchCamera& touch = object.Add<WorldV3TouchCamera>();
  touch.boundaryMin = {-540, -190};
  touch.boundaryMax = {540, 300};
  // The three zoom levels below, 90, 260 and 800, have to stay within these limits.
  touch.zoomMinMax = {60, 1150};
  WorldV3CameraController& camera = object.Add<WorldV3CameraController>();
  using enum WorldV3CameraZoomLevels;
  camera.zoomLevels = {{Close, 90}, {Mid, 260}, {Far, 800}};
  camera.cameraMarginPercentage = 1;
  camera.boundsMinSize = {24, 24};
  // Falls evenly from 1.15 to 0.45, so the middle of the curve gives 0.8. Marks therefore shrink
  // less than the land does when the camera moves away.
  camera.indicatorScaleCurve = Curve::Linear(0, 1.15f, 1, 0.45f);
  camera.countryIndicatorCameraDistanceMinMax = {90, 1150};
  camera.countryIndicatorScaleMultiplier = {1, 1};
  // Lies well beyond the farthest zoom of 1150, because the tilted view reaches land that is
  // farther away than the point below the camera.
  camera.farClipPlane = 2000;
  camera.increasedFarClipPlane = 5000;
  return camera;
}

void ShowOwnBall(Picture& picture) {
  const SkinData* const worn = WornSkin();
  // Without a worn skin there is no ball to draw, so the picture's object is switched off.
  if (!worn) return picture.Object().SetActive(false);
  constexpr int pixels = 192;
  ShowBall(picture, "ball of the map", *worn, pixels);
}

// A round bubble with an arrow. Returns the area for a picture in its middle.
Rect& AddBubble(WorldV3AbstractBubbleIndicatorView& view, Rect& screen, const std::string& name) {
  constexpr float width = 124;
  Button& button = screen.AddChild<Button>(name, {.from = {0, 0}, .to = {0, 0}, .size = {width, width}});
  // The panel has the size and centre of the bubble, and the tip sits 54 above that centre.
  // Turning the panel thus carries the tip around the ring, which is why the view gets this
  // panel's place to rotate and not the tip's.
  Rect& arrow = button.Area().AddPanel("Arrow", Layout::Center({width, width}));
  arrow.AddChild<Drawing>("Tip", Layout::Center({52, 52}, {0, 54})).SetPainter([](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.rounding = 12, .turn = 45});
  });
  // Half the width as rounding makes the square a circle.
  kit::AddPicture(button.Area(), "Ring", Layout::Fill(), "").SetRounding(width / 2);
  view.playerIndicator = button;
  view.playerIndicatorToRotate = arrow.Place();
  return button.Area().AddPanel("Face", Layout::Fill(9));
}

// Bubbles that lead to places outside the view: the player's ball, and the country of a quest.
void AddBubbles(WorldV3MapView& view, Rect& screen) {
  auto& own = screen.Object().Add<WorldV3PlayerBubbleIndicatorView>();
  // BuildFullMap must have set playerSkinView by now, as the reference is copied here once.
  own.skin = view.playerSkinView;
  ShowOwnBall(kit::AddPicture(AddBubble(own, screen, "Ball bubble"), "Ball", Layout::Fill(-18), ""));

  auto& quest = screen.Object().Add<WorldV3QuestBubbleIndicatorView>();
  Rect& face = AddBubble(quest, screen, "Quest bubble");
  kit::AddPicture(face, "Flag", Layout::Center({76, 76}, {6, 14}), "icons/triangular-flag!");
  quest.duration = AddPill(face, "Time", Layout::Bottom({150, 50}, -22), Hue::Lagoon, "icons/stopwatch!");
  quest.other = own;
  quest.coveredBelow = 0.18f;  // the panel with the income covers this share of the screen
  view.playerBubbleIndicatorView = own;
  view.questBubbleIndicatorView = quest;
}

WorldV3ContinentHudView& AddContinentHud(Rect& screen) {
  Layout place = Layout::Top({680, 118}, 196);
  WorldV3ContinentHudView& hud = screen.AddChild<WorldV3ContinentHudView>("Continent", place);
  hud.posYIn = 420;  // hidden even if the screen extends far above a notch
  Rect& area = *hud.Get<Rect>();
  kit::AddPicture(area, "Ground", Layout::Fill(), "").SetRounding(44);
  TextStyle name = kit::Plain(34);
  // A long name stays on one line and may shrink from 34 down to 20.
  name.smallestSize = 20;
  name.wraps = false;
  hud.text = kit::AddText(area, "Name", Layout::TopLeft({520, 46}, {34, 10}), name, "", Color::Hex("5B4BC4"));
  hud.fill = kit::AddBar(area, "Countries", Layout::At({0, 0}, {520, 48}, {34, 14}), 6);
  hud.countText = kit::AddText(hud.fill->Area(), "Count", Layout::Fill(), kit::Title(34));
  const Layout end = Layout::Center({116, 116}, {276, 6});
  kit::AddPicture(area, "World", end, "icons/globe-showing-americas!");
  hud.checkmark = kit::AddPicture(area, "Done", Layout::Center({92, 92}, {300, -20}), "icons/check-mark-button!");
  hud.checkmark->Object().SetActive(false);
  // A child of the screen and not of the panel, so its place does not depend on where the panel
  // slides. Like the check mark, it is hidden until the view needs it.
  hud.flagParticle = kit::AddPicture(screen, "Flying flag", {.from = {0, 0}, .to = {0, 0}, .size = {132, 95}}, "");
  hud.flagParticle->SetRounding(20);
  hud.flagParticle->Object().SetActive(false);
  hud.puffsParticles = screen.AddChild<Emitter>("Puffs", Layout::Fill());
  return hud;
}

// Returns the title, although the object that is switched off is the panel around it. AddControls
// reaches that panel as the parent of the title, so the title must stay a direct child.
Label& AddBanner(Rect& safe) {
  Rect& banner = safe.AddPanel("Banner", Layout::Top({980, 130}, 330));
  TextStyle big = kit::Title(72, Hue::Coral);
  big.smallestSize = 34;
  banner.Object().SetActive(false);
  return kit::AddText(banner, "Title", Layout::Fill(), big);
}

// Needs continentMapView and playerSkinView to be set in the view, and itself sets the panels that
// BuildFullMap hands to the marks afterwards.
void AddControls(WorldV3MapView& view, Canvas& canvas) {
  Rect& safe = canvas.SafeArea();
  AddBubbles(view, canvas.Area());
  Rect& controls = safe.AddPanel("Controls", Layout::Fill());
  view.footerContainer = controls.Object();
  Button& back =
      kit::AddRoundButton(controls, "Back", Layout::TopLeft({108, 108}, {40, 62}), Hue::Milk, "glyphs/arrow-left");
  back.Clicked.Add(&view, [] {
    // The controller is looked up at the click and not kept, so a click without a controller does
    // nothing.
    if (const auto map = WorldV3MapController::Instance()) map->CloseClick.Raise();
  });
  WorldV3ContinentMapView& continents = *view.continentMapView;
  continents.continentHudView = AddContinentHud(safe);
  continents.continentHudView->SetEnabled(false);
  // Without a controller the map is built with no panels and no handler for their entrance.
  if (const auto map = WorldV3MapController::Instance()) {
    AddWorldMapPanels(controls, *map);
    // The search works only after AddWorldMapPanels, which puts the panel below the controls.
    const Ref<WorldV3ClaimPanelView> income = controls.Object().FindBelow<WorldV3ClaimPanelView>();
    view.PanelsEnter.Add(income.Get(), [income] {
      // Switched off and then on again, so that the panel makes its entrance even if it was
      // showing already.
      income->ToggleShow(false, true);
      income->ToggleShow(true, false);
    });
  }

  Label& choice = AddBanner(safe);
  choice.SetText(Say("CHOOSE_COUNTRY"));
  // The view gets the whole banner and not just its title, so that the two appear together.
  view.chooseCountryToFillPanel = *choice.Place().Parent()->Get<Rect>();
  continents.bannerTitleText = AddBanner(safe);
  // The group sits on the banner's panel, so it covers the title as well.
  continents.banner = continents.bannerTitleText->Place().Parent()->Object().Add<Group>();
  continents.confettiScreenspace = safe.AddChild<Confetti>("Confetti", Layout::Fill());
  view.confetti = safe.AddChild<Confetti>("Confetti over a country", {.from = {0, 0}, .to = {0, 0}, .size = {10, 10}});
  view.confetti->count = 70;
}

// Clouds that drift over the seas.
GameObject& AddClouds(GameObject& map) {
  struct Row {
    Vec2 place;  // longitude and latitude
    float size;
  };
  constexpr Row rows[] = {{{-42, 31}, 9},   {{-24, -14}, 7}, {{-118, 8}, 8}, {{-108, -34}, 10}, {{-152, 30}, 8},
                          {{-12, -44}, 9},  {{76, -22}, 9},  {{66, 8}, 5},   {{100, -42}, 8},   {{158, 22}, 8},
                          {{-164, -22}, 8}, {{-48, 50}, 6},  {{60, -50}, 7}};
  // A negative z is nearer to the camera, so the clouds pass in front of the land.
  GameObject& clouds = map.AddChild("Clouds", {.position = {0, 0, -16}});
  for (const Row& row : rows) {
    const Vec2 place = WorldV3Outlines::OnMap(row.place);
    AddMapCloud(clouds, row.size).Place().SetLocalPosition({place.x, place.y, 0});
  }
  // Moves the common parent, so all the clouds drift together and keep their distances. The target
  // repeats the z of -16; another value would make them rise or sink on the way.
  clouds.Place().MoveTo({26, 3, -16}, 45).Ease(Ease::InOutSine).BackAndForth(Tween::Forever).Play(clouds.Place());
  return clouds;
}

WorldV3PlayerSkinView& AddPlayerSkin(GameObject& map) {
  // The turn by -90 degrees points the local y axis at the camera, so y is the height above the
  // map in here. With the scale of 7, the container's 0.86 becomes about 6 units.
  GameObject& place = map.AddChild("Ball's place", {.rotation = Rotation::Euler(-90, 0, 0), .scale = {7, 7, 7}});
  WorldV3PlayerSkinView& skin = place.Add<WorldV3PlayerSkinView>();
  GameObject& container = place.AddChild("Ball's container", {.position = {0, 0.86f, 0}});  // above the land
  skin.skinContainer = container.Place();
  skin.skinInstance = AddWorldBall(container);
  // The map must have its Sound by now; BuildFullMap adds it before this call.
  skin.sound = map.Get<Sound>();
  return skin;
}

// Builds the map from the inside out, and the order matters. The sound comes before the ball,
// which takes it from the map. The camera comes before the input, which copies the reference. The
// ball and the marks come before the crown, and the controls before the list of panels, which are
// read from what AddControls has set.
void BuildFullMap(GameObject& object) {
  FullMapSights& sights = object.Add<FullMapSights>();
  WorldV3MapView& view = object.Add<WorldV3MapView>();
  WorldV3ContinentMapView& continents = object.Add<WorldV3ContinentMapView>();
  view.sights = sights;
  view.camera = AddCamera(object);
  view.continentMapView = continents;
  view.prefersVisibleCountries = true;
  view.shrinksTaken = true;
  view.aroundChoice = {.side = 250, .top = 620, .bottom = 200, .raised = 0.82f};
  view.aroundCountry = {.side = 60, .top = 340, .bottom = 360};
  view.aroundTaken = {.side = 117, .top = 690, .bottom = 670};  // as large as on the fill screen
  continents.mapView = view;
  // One Sound serves the continents, the sights and, through AddPlayerSkin, the ball.
  continents.sound = sights.sound = object.Add<Sound>();
  sights.lands = object.AddChild("Lands").Add<MapLands>();
  continents.cloudDecorations = {AddClouds(object)};
  view.playerSkinView = AddPlayerSkin(object);

  Canvas& canvas = object.AddChild("Screen").Add<Canvas>();
  WorldV3MapInputController& input = canvas.Area().AddChild<WorldV3MapInputController>("World", Layout::Fill());
  input.camera = view.camera;
  sights.marks = input.Object().Add<MapMarks>();
  // The marks know nothing of the view; their clicks reach it as MarkClick of the sights.
  sights.marks->Click.Add(&sights, [&sights](const WorldV3CountryModel& country) { sights.MarkClick.Raise(country); });
  view.playerSkinView->crown = sights.marks->AddCrown();
  AddControls(view, canvas);
  // These are the panel of the continent and both banners, which exist only after AddControls.
  sights.marks->panels = {*continents.continentHudView->Get<Rect>(), view.chooseCountryToFillPanel,
                          *continents.banner->Get<Rect>()};
}
}  // namespace

// Must run before the template is looked up by its name, which AddFullMap spells the same way.
void AddFullMapTemplate(Templates& list) {
  list.Add("Map of the world", BuildFullMap);
  AddActivityLogEntry(list);
  States::Add("worldmap.distance", [] {
    const auto camera = WorldV3CameraController::Instance();
    // The camera's z is negative, so the sign is turned: the starting place at -330 reads as 330.
    // Without a map the state is 0.
    return camera ? -camera->Place().Position().z : 0;
  });
}

void AddFullMap(GameObject& parent) {
  parent.AddChild("Map of the world").Add<WorldV3MapController>().map = Template::Named("Map of the world");
  constexpr int last = 20;  // later than the simulation's own subscribers
  // The parent must already have its simulation controller.
  parent.Get<WorldV3SimulationController>()->SubscribeOnCreated(last, &MapLands::Prepare);
}

}  // namespace scenes
