// The map of the world: its lands, the eye over them, and what stands on them.
#include "scenes/worldmap/map/FullMap.h"

#include "engine/audio/Sound.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/States.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Canvas.h"
#include "game/kits/Orders.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/meta/rewards/skins/SkinDatabase.h"
#include "game/meta/saga/map/SagaMapPlayerAvatar.h"
#include "game/meta/worldmap/WorldV3CameraController.h"
#include "game/meta/worldmap/WorldV3MapController.h"
#include "game/meta/worldmap/WorldV3MapInputController.h"
#include "game/meta/worldmap/WorldV3MapView.h"
#include "game/meta/worldmap/WorldV3Outlines.h"
#include "game/meta/worldmap/WorldV3SimulationController.h"
#include "game/ui/hud/Confetti.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/map/MapBall.h"
#include "scenes/map/MapPieces.h"
#include "scenes/navbar/Cloud.h"
#include "scenes/skins/SkinCells.h"
#include "scenes/worldmap/map/ContinentHud.h"
#include "scenes/worldmap/map/MapBubble.h"
#include "scenes/worldmap/map/MapLands.h"
#include "scenes/worldmap/map/MapMarks.h"
#include "scenes/worldmap/panels/QuestPanel.h"
#include "scenes/worldmap/panels/WorldMapPanels.h"

namespace scenes {
using namespace game;

namespace {
// In degrees. The eye looks along positive z at the map, and is turned by this much towards
// greater y.
constexpr float tilt = 22;

// Carries out what the map's logic wants to be seen and heard. It decides no rules: calls are
// passed to the lands, the marks or the continent's bar, and sounds, confetti and the ball's
// movement are added here. BuildFullMap and AddControls must have set the references before the
// first call, since they are used without a check.
class FullMapSights : public WorldV3MapSights {
 public:
  Ref<MapLands> lands;
  Ref<MapMarks> marks;
  Ref<Rect> banner, controls;
  Ref<Label> title;
  Ref<WorldV3ContinentHudView> continentHud;
  Ref<MapBubble> ballBubble, questBubble;
  Ref<Confetti> confetti;
  Ref<SagaMapPlayerAvatar> ball;
  Ref<Transform> ballPlace;
  Ref<Sound> sound;

  // ---- the land ----
  void Paint(const WorldV3CountryModel& country, Land land, const WorldV3PlayerModel* owner) override {
    lands->Paint(country, land, owner);
  }
  void FinishPainting() override { lands->FinishPainting(); }
  void ShowFilling(const WorldV3CountryModel* country, float filled) override { lands->ShowFilling(country, filled); }
  void SetFilling(float filled, float flash) override { lands->SetFilling(filled, flash); }
  void Celebrate(const WorldV3CountryModel&) override {
    confetti->Play();
    sound->PlayOnce("REWARD_EARNED");
  }

  // ---- what stands on it ----
  void ShowOwn(const WorldV3CountryModel& country, bool popsUp) override { marks->ShowOwn(country, popsUp); }
  void Highlight(const WorldV3CountryModel* own) override { marks->Highlight(own); }
  // This is the progress on the country's mark. The filling of the land itself goes through
  // ShowFilling above, to `lands`.
  void ShowProgress(const WorldV3CountryModel& country, float progress, bool hasCrown) override {
    marks->ShowFilling(country, progress, hasCrown);
  }
  void ShowRival(const WorldV3CountryModel& country, const WorldV3PlayerModel& rival, bool isLast) override {
    marks->ShowRival(country, rival, isLast);
  }
  void ShowFlag(const WorldV3CountryModel& country, bool isOpen) override { marks->ShowFlag(country, isOpen); }
  void ShowPick(const WorldV3CountryModel& country, const WorldV3PlayerModel* owner, int index) override {
    marks->ShowPick(country, owner, index);
    lands->AddChoice(country, owner);
    // The picks sound one after another: index 0 at once, index 1 after 0.09 seconds, index 2
    // after 0.18.
    CallAfter(this, Seconds(0.09 * index), [this] { sound->PlayOnce("Swoosh", 0.5f); });
  }
  void HidePick(const WorldV3CountryModel& country) override {
    marks->HidePick(country);
    // Takes no country: hiding one pick ends the choice on the land for all of them.
    lands->EndChoice();
  }
  void ShowQuest(const WorldV3CountryModel& country) override { marks->ShowQuest(country); }
  void ClearMarks() override {
    marks->Clear();
    // The lands keep the choice apart from the marks, so clearing the marks alone would leave it
    // on the map.
    lands->EndChoice();
  }

  void PutBall(const WorldV3CountryModel& country) override {
    ballPlace->SetLocalPosition(BallAt(country));
    ball->EnableAnimation(true);
  }
  void HopTo(const WorldV3CountryModel& country) override {
    marks->LiftPick(country);
    const Vec3 from = ballPlace->LocalPosition(), to = BallAt(country);
    // Makes one jump of the hop. `begin` and `end` are shares of the whole way, and `height` is
    // reached halfway through the jump: 4 * 20 * 0.5 * 0.5 = 20. The height is subtracted from z
    // because the ele of the eye is on the negative side. All is captured by value, since the
    // jumps run after HopTo has returned.
    const auto jump = [this, from, to](float begin, float end, float height) {
      return [=, this](double at) {
        const float part = static_cast<float>(at), up = 4 * height * part * (1 - part);
        ballPlace->SetLocalPosition(from + (to - from) * (begin + (end - begin) * part) + Vec3{0, 0, -up});
      };
    };
    // Three jumps, each lower and shorter: 92% of the way at height 20, then 6% at height 5, then
    // 2% at height 1. Each must begin where the one before ended, or the ball would skip. The last
    // ends at 1, exactly on the country.
    Sequence()
        .Pause(0.2f)
        .Call([this] { sound->PlayOnce("Swoosh"); })
        .Then(Change(0, 1, 0.5f, jump(0, 0.92f, 20)).Ease(Ease::Linear))
        .Call([this] { sound->PlayOnce("Bounce"); })
        .Then(Change(0, 1, 0.3f, jump(0.92f, 0.98f, 5)).Ease(Ease::Linear))
        .Then(Change(0, 1, 0.2f, jump(0.98f, 1, 1)).Ease(Ease::Linear))
        .Play(this);
  }
  Vec2 BallPlace() const { return {ballPlace->Position().x, ballPlace->Position().y}; }

  // ---- over it ----
  void ShowControls(bool isShown) override { controls->Object().SetActive(isShown); }
  // There are three cases: with None both bubbles are off, with All both are on, and with any
  // other value only the one for the ball is.
  void ShowBubbles(Bubbles shown) override {
    ballBubble->SetEnabled(shown != Bubbles::None);
    questBubble->SetEnabled(shown == Bubbles::All);
  }
  void ShowChoiceBanner(bool isShown) override {
    // The banner is shared with ShowContinentUnlocked, so its text is written anew at each
    // showing.
    if (isShown) title->SetText(Say("CHOOSE_COUNTRY"));
    banner->Object().SetActive(isShown);
    if (isShown) kit::PopIn(*banner);
  }
  // The clouds get an object of their own in the scene instead of a place under the map, so they
  // can outlast it. The object is returned because nothing here removes it. Everything runs in
  // real time, so slowed or stopped game time doesn't hold it up. The bank sets off after 0.6
  // seconds and covers the screen after 1.5.
  Ref<GameObject> CloseClouds() override {
    CallAfter(this, RealSeconds(0.7), [this] { sound->PlayOnce("CLOUDS_SHOW"); });
    GameObject& object = Object().HomeScene().AddObject("Clouds over the map");
    Canvas& canvas = object.Add<Canvas>();
    canvas.SetOrder(CanvasOrder::Clouds);
    Drawing& cloud = canvas.Area().AddChild<Drawing>("Bank", Layout::Fill());
    cloud.SetPainter(PaintCloud);
    // Keeps the player from tapping on what the bank already covers.
    cloud.SetTakesTouches(true);
    cloud.Area().SetPosition({2200, 0});
    cloud.Area().MoveTo({0, 0}, 0.9f).Delay(0.6f).InRealTime().Play(cloud);
    return object;
  }

  // ---- the next continent ----
  void ShowContinent(const WorldV3ContinentModel* next, int current, int target) override {
    marks->ShowLock(next);
    // AddControls leaves the bar inactive, so it is switched on here first. The values are then
    // set without animation, since this shows a state and not a gain.
    continentHud->Object().SetActive(true);
    continentHud->SetContinent(next);
    continentHud->SetProgress(current, target, false);
    continentHud->ResetCompletedState();
    continentHud->ToggleShow(true, false);
  }
  void ToggleContinent(bool isShown) override { continentHud->ToggleShow(isShown, true); }
  Wait CountNewCountry(const WorldV3CountryModel& country, int count) override {
    sound->PlayOnce("REWARD_FLY");
    return continentHud->AnimateProgressTo(count, country);
  }
  Wait CompleteContinent() override {
    sound->PlayOnce("REWARD_SHOW");
    return continentHud->PlayCompletedAnimation();
  }
  void GlowAround(const WorldV3ContinentModel* continent) override {
    // Remembers the brightness with each step, so that a later fade can start from where the pulse
    // was stopped.
    const auto set = [this](double now) { lands->SetOutlineGlow(glow_ = static_cast<float>(now)); };
    // Pulse and fade write the same value, so the old playback has to end before another begins.
    glowing_.Stop();
    if (continent) {
      marks->ShowLock(nullptr);
      lands->ShowOutline(*continent);
      // Swings between full brightness and 0.45 until the next call. A call with null then fades
      // from the current value, e.g. 0.7, to 0, and does nothing if there is no glow.
      glowing_ = Change(1, 0.45, 0.5f, set).Ease(Ease::InOutQuad).BackAndForth(Tween::Forever).Play(this);
    } else if (glow_ > 0) {
      glowing_ = Change(glow_, 0, 0.9f, set).Play(this);
    }
  }
  void ShowContinentUnlocked(const WorldV3ContinentModel* continent) override {
    // Null takes the banner away again, without confetti or sound.
    banner->Object().SetActive(continent != nullptr);
    if (!continent) return;
    title->SetText(Say("CONTINENT_UNLOCKED", continent->Title()));
    kit::PopIn(*banner);
    confetti->Play();
    sound->PlayOnce("JACKPOT");
  }

 private:
  // On the screen it keeps about its size.
  void OnFrame() override {
    // The eye is on the negative side of z, so the sign is turned to get a positive distance. At
    // 260 the scale is 7. It grows with the distance but stops at 11.2 from 416 on, and doesn't
    // fall below 2.94, which is reached at about 109.
    const float distance = -WorldV3CameraController::Instance()->Place().Position().z;
    ballPlace->SetScale(7 * std::clamp(distance / 260, 0.42f, 1.6f));
  }
  static Vec3 BallAt(const WorldV3CountryModel& country) {
    const Vec2 middle = WorldV3Outlines::OnMap(country.position);
    // Slightly before the land, on the side of the eye, so the land doesn't hide the ball.
    return {middle.x, middle.y, -6};
  }

  float glow_ = 0;
  Playback glowing_;
};

WorldV3CameraController& AddCamera(GameObject& map) {
  GameObject& object = map.AddChild("Eye", {.position = {0, 0, -330}, .rotation = Rotation::Euler(-tilt, 0, 0)});
  object.Add<Camera>().SetFieldOfView(38);
  WorldV3TouchCamera& touch = object.Add<WorldV3TouchCamera>();
  touch.boundaryMin = {-510, -190};
  touch.boundaryMax = {540, 300};
  // The three zoom levels below have to stay within this range. It is repeated for the distances
  // of the country indicators, so the two should be changed together.
  touch.zoomMinMax = {90, 1150};
  WorldV3CameraController& camera = object.Add<WorldV3CameraController>();
  using enum WorldV3CameraZoomLevels;
  camera.zoomLevels = {{Close, 90}, {Mid, 260}, {Far, 800}};
  camera.cameraMarginPercentage = 1;
  camera.boundsMinSize = {24, 24};
  // Falls from 1.15 to 0.45, so the indicators become smaller as the curve's input goes from 0 to
  // 1.
  camera.indicatorScaleCurve = Curve::Linear(0, 1.15f, 1, 0.45f);
  camera.countryIndicatorCameraDistanceMinMax = {90, 1150};
  camera.countryIndicatorScaleMultiplier = {1, 1};
  return camera;
}

void ShowOwnBall(Picture& picture) {
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  const SkinData* const worn =
      skins ? skins->GetSkinDataByID(Preferences::GetInt(PlayerPrefsKeys::SKIN_SELECTED, 0)) : nullptr;
  // Without a skin database, or if the stored number has no skin in it, the bubble stays without a
  // ball.
  if (!worn) return picture.Object().SetActive(false);
  constexpr int pixels = 192;
  ShowBall(picture, "ball of the map", *worn, pixels);
}

// They lead to what is not seen: the player's ball, and the country of a quest.
void AddBubbles(FullMapSights& sights, Rect& screen) {
  // Makes a bubble whose tap leads to the place it points at, since both use the same `target`.
  // The target is a function, so the place is found anew at each request, and an empty result
  // makes a tap do nothing. It is copied into the handler, which outlives this call.
  const auto add = [&](const std::string& name, std::function<std::optional<Vec2>()> target) {
    const MapBubbleParts parts = AddMapBubble(screen, name);
    parts.button.Clicked.Add(&sights, [&sights, target] {
      if (const auto place = target()) sights.BubbleClick.Raise(*place);
    });
    parts.bubble.target = target;
    return parts;
  };
  const MapBubbleParts own = add("Ball bubble", [&sights] { return sights.BallPlace(); });
  ShowOwnBall(kit::AddPicture(own.face, "Ball", Layout::Fill(-18), ""));

  const MapBubbleParts quest = add("Quest bubble", []() -> std::optional<Vec2> {
    // Asked at each call, because the quest can start or end while the map is open.
    const WorldV3CountryModel* const country = QuestCountry();
    if (!country) return std::nullopt;
    return WorldV3Outlines::OnMap(country->position);
  });
  kit::AddPicture(quest.face, "Flag", Layout::Center({76, 76}, {6, 14}), "icons/triangular-flag!");
  AddQuestTimer(quest.face, Layout::Bottom({150, 50}, -22));
  quest.bubble.other = own.bubble;
  sights.ballBubble = own.bubble;
  sights.questBubble = quest.bubble;
}

void AddControls(FullMapSights& sights, Canvas& canvas) {
  Rect& safe = canvas.SafeArea();
  // The bubbles use the whole canvas and come before the controls, which therefore lie over them.
  // They are not children of "Controls", so ShowControls leaves them as they are.
  AddBubbles(sights, canvas.Area());
  Rect& controls = safe.AddPanel("Controls", Layout::Fill());
  sights.controls = controls;
  Button& back =
      kit::AddRoundButton(controls, "Back", Layout::TopLeft({108, 108}, {40, 62}), Hue::Milk, "glyphs/arrow-left");
  back.Clicked.Add(&sights, [] {
    // Looked up at the tap, so the handler keeps no reference to the controller.
    if (const auto map = WorldV3MapController::Instance()) map->CloseClick.Raise();
  });
  sights.continentHud = AddContinentHud(safe);
  sights.continentHud->Object().SetActive(false);
  // Needs `marks`, so BuildFullMap has to add them before it calls AddControls.
  sights.marks->panel = sights.continentHud->Get<Rect>();
  // The panels hang under `controls`, so ShowControls hides them together with the back button. If
  // there is no controller, the map is built without them.
  if (const auto map = WorldV3MapController::Instance()) AddWorldMapPanels(controls, *map);

  Rect& banner = safe.AddPanel("Banner", Layout::Top({980, 130}, 330));
  TextStyle big = kit::Title(72, Hue::Coral);
  big.smallestSize = 34;
  sights.title = kit::AddText(banner, "Title", Layout::Fill(), big);
  banner.Object().SetActive(false);
  sights.banner = banner;
  sights.confetti = safe.AddChild<Confetti>("Confetti", Layout::Fill());
}

// They drift over the seas.
void AddClouds(GameObject& map) {
  struct Row {
    Vec2 place;  // longitude and latitude
    float size;
  };
  constexpr Row rows[] = {{{-42, 31}, 9},   {{-24, -14}, 7}, {{-118, 8}, 8}, {{-108, -34}, 10}, {{-152, 30}, 8},
                          {{-12, -44}, 9},  {{76, -22}, 9},  {{66, 8}, 5},   {{100, -42}, 8},   {{158, 22}, 8},
                          {{-164, -22}, 8}, {{-48, 50}, 6},  {{60, -50}, 7}};
  // Nearer to the eye than the ball, which is at -6, so the clouds pass over it.
  GameObject& clouds = map.AddChild("Clouds", {.position = {0, 0, -16}});
  for (const Row& row : rows) {
    const Vec2 place = WorldV3Outlines::OnMap(row.place);
    AddMapCloud(clouds, row.size).Place().SetLocalPosition({place.x, place.y, 0});
  }
  // Moves the parent, so one animation carries all the clouds and keeps their distances. The z is
  // repeated in the target to keep them at the same height.
  clouds.Place().MoveTo({26, 3, -16}, 45).Ease(Ease::InOutSine).BackAndForth(Tween::Forever).Play(clouds.Place());
}

// Builds the map in an order that the steps depend on. The lands, the ball and the marks must be
// in `sights` before AddControls uses it, and WorldV3MapView comes last, when the sights and the
// camera it receives are complete.
void BuildFullMap(GameObject& object) {
  WorldV3CameraController& camera = AddCamera(object);
  FullMapSights& sights = object.Add<FullMapSights>();
  sights.sound = object.Add<Sound>();
  sights.lands = object.AddChild("Lands").Add<MapLands>();
  AddClouds(object);

  // The turn by -90 degrees points the ball's own y axis to negative z, so it stands on the map
  // with its top towards the eye. The scale is only a start, as OnFrame sets it anew.
  GameObject& place = object.AddChild("Ball's place", {.rotation = Rotation::Euler(-90, 0, 0), .scale = {7, 7, 7}});
  sights.ballPlace = place.Place();
  sights.ball = AddMapBall(place);
  sights.ball->isWorldMap = true;

  Canvas& canvas = object.AddChild("Screen").Add<Canvas>();
  // Covers the whole screen and is added before the controls, so buttons get their touches first
  // and the rest goes to the map.
  WorldV3MapInputController& input = canvas.Area().AddChild<WorldV3MapInputController>("World", Layout::Fill());
  input.camera = camera;
  sights.marks = input.Object().Add<MapMarks>();
  sights.marks->Click.Add(&sights, [&sights](const WorldV3CountryModel& country) { sights.MarkClick.Raise(country); });
  AddControls(sights, canvas);

  WorldV3MapView& view = object.Add<WorldV3MapView>();
  view.sights = sights;
  view.camera = camera;
  // A choice keeps more room at the sides and the top than a single country does, but less at the
  // bottom.
  view.aroundChoice = {.side = 170, .top = 620, .bottom = 200};
  view.aroundCountry = {.side = 60, .top = 340, .bottom = 360};
}
}  // namespace

void AddFullMapTemplate(Templates& list) {
  list.Add("Map of the world", BuildFullMap);
  // Publishes how far the eye is from the map, as a positive number, or 0 while there is no
  // camera.
  States::Add("worldmap.distance", [] {
    const auto camera = WorldV3CameraController::Instance();
    return camera ? -camera->Place().Position().z : 0;
  });
}

void AddFullMap(GameObject& parent) {
  // Only the template is handed over here. Its name must be the same as in AddFullMapTemplate.
  parent.AddChild("Map of the world").Add<WorldV3MapController>().map = Template::Named("Map of the world");
  constexpr int last = 20;  // the rules come first
  // The parent must already have its WorldV3SimulationController, because the result of Get is
  // used without a check.
  parent.Get<WorldV3SimulationController>()->SubscribeOnCreated(last, &MapLands::Prepare);
}

}  // namespace scenes
