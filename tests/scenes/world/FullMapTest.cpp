// The world map in its own small scene: what it shows, how it reacts to touches, and how much it costs.
#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <set>

#include "base/Log.h"
#include "base/MainThread.h"
#include "base/SharedTask.h"
#include "engine/Loop.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/Stopwatch.h"
#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/render/CameraView.h"
#include "engine/render/Graphics.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/Config.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/config/WorldConfigs.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/home/sagamap/SagaMapPlayerAvatar.h"
#include "game/parts/vibration/HapticController.h"
#include "game/parts/widgets/Confetti.h"
#include "game/save/CurrencyManager.h"
#include "game/world/map/WorldV3BubbleIndicatorViews.h"
#include "game/world/map/WorldV3CameraController.h"
#include "game/world/map/WorldV3ContinentHudView.h"
#include "game/world/map/WorldV3ContinentMapView.h"
#include "game/world/map/WorldV3CountryView.h"
#include "game/world/map/WorldV3MapController.h"
#include "game/world/map/WorldV3MapIndicators.h"
#include "game/world/map/WorldV3MapInputController.h"
#include "game/world/map/WorldV3MapView.h"
#include "game/world/map/WorldV3Outlines.h"
#include "game/world/map/WorldV3PlayerSkinView.h"
#include "game/world/quests/WorldV3QuestController.h"
#include "game/world/rivals/WorldV3GoldenShieldController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3EconomyController.h"
#include "game/world/state/WorldV3PersistenceController.h"
#include "game/world/state/WorldV3SaveFile.h"
#include "scenes/kit/Say.h"
#include "scenes/world/WorldTemplates.h"
#include "scenes/world/panels/ActivityLog.h"
#include "scenes/world/panels/ActivityLogEntry.h"
#include "scenes/world/panels/AttackScene.h"
#include "scenes/world/panels/QuestPanel.h"
#include "scenes/world/panels/UpgradePanel.h"

namespace game {
namespace {
const WorldV3CountryModel& Land(const char* code) { return *WorldV3Atlas::Find(code); }

class FullMap : public testing::Test {
 protected:
  FullMap() {
    MainThread::Adopt();
    Files::SetPlayerFolder(testing::TempDir() + "fullmap");
    Preferences::DeleteAll();
    PlayerTurn::Next();
    WorldV3SaveFile::Delete("WorldV3State");
    Window::Open("map", width, height, true);
    Graphics::Open();
    [[maybe_unused]] static const bool isKnown = [] {
      Templates templates;
      scenes::AddFullMapTemplate(templates);
      return true;
    }();
    object_ = Scenes::Active().AddObject("World");
    world_ = object_->Add<WorldV3SimulationController>();
    object_->Add<WorldV3ContinentSegmentationController>();
    scenes::AddFullMap(*object_);
    map_ = object_->FindBelow<WorldV3MapController>();
    Frames(0.1f);
    WorldV3PersistenceController().SetCurrentCountryCode("FR");
    WorldV3PersistenceController().SetCurrentCountryProgress(0.62f);
    world_->Create(Land("FR"));
    map_->PlayerCurrentCountry = &Land("FR");
  }
  ~FullMap() override {
    object_->Destroy();
    Loop::Quit();
    Graphics::Close();
    Window::Close();
  }
  static void Frames(float seconds) {
    Graphics::SetDrawing(false);
    for (float t = 0; t < seconds; t += 1.0f / 60) {
      StepTasks(1.0 / 60);
      Loop::RunFrame(1.0 / 60);
    }
    Graphics::SetDrawing(true);
  }
  static void Look(const std::string& name) { Graphics::SavePicture(testing::TempDir() + name + ".png"); }
  void Take(const char* code) { world_->SetCountryOwner(Land(code), &world_->ChangeState().localPlayer); }
  void GiveQuest(const char* code, bool isCompleted) {
    WorldV3ActiveQuestModel quest;
    quest.country = &Land(code);
    quest.taskInstance.Task = WorldMapQuestTasks::GetXCoins;
    quest.Start();
    quest.isCompleted = isCompleted;
    object_->Add<WorldV3QuestController>().Restore(quest, {});
  }
  static WorldV3CameraController& Eye() { return *WorldV3CameraController::Instance(); }
  static Vec2 PixelOf(const char* code) {
    const Vec2 place = WorldV3Outlines::OnMap(Land(code).position);
    const Vec3 pixel = Eye().Get<Camera>()->ToScreen({place.x, place.y, 0});
    return {pixel.x, pixel.y};
  }
  static void Touch(Input::Touch touch, Vec2 pixel) {
    Input::Report(touch, pixel);
    Frames(0.01f);
  }

  static constexpr int width = 540, height = 960;
  Ref<GameObject> object_;
  Ref<WorldV3SimulationController> world_;
  Ref<WorldV3MapController> map_;
};

TEST_F(FullMap, TheMapFollowsTheFingerAndKeepsGliding) {
  map_->Show({});
  Frames(0.2f);
  const Vec2 before = PixelOf("FR");
  Touch(Input::Touch::Press, {270, 480});
  for (int i = 1; i <= 10; ++i) Touch(Input::Touch::Move, {270 - 12.0f * static_cast<float>(i), 480});
  EXPECT_NEAR(PixelOf("FR").x, before.x - 120, 2);
  EXPECT_NEAR(PixelOf("FR").y, before.y, 2);
  Touch(Input::Touch::Release, {150, 480});
  Frames(1.5f);
  const float rest = PixelOf("FR").x;
  EXPECT_LT(rest, before.x - 160);
  Frames(0.5f);
  EXPECT_NEAR(PixelOf("FR").x, rest, 0.5f);
  Look("map");
}

TEST_F(FullMap, ADragOfAnotherControlDoesNotMoveTheMap) {
  map_->Show({});
  Frames(0.2f);
  const auto drag = [] {
    const float before = PixelOf("FR").x;
    Touch(Input::Touch::Press, {270, 480});
    Touch(Input::Touch::Move, {210, 480});
    const float moved = before - PixelOf("FR").x;
    Touch(Input::Touch::Release, {210, 480});
    Frames(1.5f);
    return moved;
  };
  map_->OnMusicPlayerDrag(true);
  Eye().SetLookAt({0, 0}, {.duration = 0.1f});
  Frames(0.3f);
  Eye().SetMobileTouchEnabled(true);
  EXPECT_NEAR(drag(), 0, 0.1f);
  map_->OnMusicPlayerDrag(false);
  EXPECT_GT(drag(), 20);
}

TEST_F(FullMap, OpensWhenItsObjectWasInactive) {
  map_->Object().SetActive(false);
  map_->Show({});
  Frames(0.1f);
  EXPECT_TRUE(map_->MapView()->Object().IsActiveInScene());
}

TEST_F(FullMap, TheHomeLightTurnsAwayWhileTheMapIsOpen) {
  map_->homeLight = object_->AddChild("Sun").Place();
  map_->homeLight->SetRotation(Rotation::Euler(50, 30, 0));
  const auto angle = [this] { return std::remainder(map_->homeLight->Rotation().ToEuler().y, 360.0f); };
  map_->Show({});
  map_->Show({});
  EXPECT_NEAR(angle(), -40, 0.01);
  map_->SetEnabled(false);
  map_->SetEnabled(false);
  EXPECT_NEAR(angle(), 30, 0.01);
}

TEST_F(FullMap, TwoFingersZoomWithinLimits) {
  map_->Show({});
  Frames(0.2f);
  const Vec2 before = PixelOf("FR");
  const float distance = -Eye().Place().Position().z;
  Input::ReportPinch(before, {}, 1.05f);
  Frames(0.01f);
  EXPECT_NEAR(-Eye().Place().Position().z, distance / 1.05f, 0.5f);
  EXPECT_NEAR((PixelOf("FR") - before).Length(), 0, 1);
  for (const float spread : {1.05f, 0.95f}) {
    for (int i = 0; i < 120; ++i) {
      Input::ReportPinch({270, 480}, {}, spread);
      Frames(0.01f);
    }
    const Vec3 eye = Eye().Place().Position(), toTop = Eye().Get<Camera>()->Toward({270, height - 1});
    EXPECT_TRUE(Eye().Get<Camera>()->Seen().Sees(eye - toTop * (eye.z / toTop.z), 0))
        << "the map must reach the top of the screen";
    Frames(1.5f);
    EXPECT_NEAR(-Eye().Place().Position().z, spread > 1 ? 60 : 1150, 2);
    Look(spread > 1 ? "map-near" : "map-far");
  }
}

TEST_F(FullMap, ACameraWithoutZoomLevelsCanFly) {
  GameObject& object = object_->AddChild("Eye", {.position = {0, 0, -100}});
  object.Add<Camera>();
  object.Add<WorldV3TouchCamera>().SetEnabled(false);  // a scene without zoom levels
  WorldV3CameraController& eye = object.Add<WorldV3CameraController>();
  eye.SetLookAt(Vec2{5, 0}, {.zoomLevel = WorldV3CameraZoomLevels::Far});
  Frames(0.5f);
  EXPECT_NEAR((object.Place().Position() - Vec3{5, 0, -100}).Length(), 0, 0.01f);
}

TEST_F(FullMap, AJumpOfTheCameraStopsItsEarlierMovement) {
  map_->Show({});
  for (const bool isFlying : {false, true}) {
    isFlying ? Eye().SetLookAt({100, 0}, {.duration = 0.5f}) : Eye().PlayShakeAnimation();
    Frames(0.1f);
    Eye().FocusCameraOnPoints({{-100, 0}}, {});
    const Vec3 place = Eye().Place().Position();
    Frames(1);
    EXPECT_EQ(Eye().Place().Position(), place) << isFlying;
    EXPECT_FALSE(Eye().IsAnimating());
  }
}

TEST_F(FullMap, ZoomBackInDoesNothingWithoutAnEarlierFlight) {
  map_->Show({});
  const Vec3 place = Eye().Place().Position();
  Eye().ZoomBackIn();
  Frames(2.1f);
  EXPECT_EQ(Eye().Place().Position(), place);
}

TEST_F(FullMap, EachCountryCanBeCentred) {
  map_->Show({});
  const WorldV3TouchCamera& touch = *Eye().Get<WorldV3TouchCamera>();
  for (const WorldV3CountryModel* country : WorldV3Atlas::ActiveCountries()) {
    const Vec2 place = WorldV3Outlines::OnMap(country->position);
    EXPECT_TRUE(place.x > touch.boundaryMin.x && place.x < touch.boundaryMax.x) << country->code;
    EXPECT_TRUE(place.y > touch.boundaryMin.y && place.y < touch.boundaryMax.y) << country->code;
  }
  Frames(0.1f);
}

TEST_F(FullMap, FocusedPlacesAreVisibleBesideTheCoveredMargins) {
  map_->Show({});
  Frames(0.1f);
  constexpr WorldV3CameraController::Margins covered = {.side = 170, .top = 620, .bottom = 200};
  constexpr float unit = width / 1080.0f, slack = 1;
  for (const auto& codes : {std::vector{"LU", "BE"}, {"CA", "GL", "US"}, {"IS", "EE", "LV"}, {"CL", "NO"}}) {
    std::vector<Vec2> places;
    for (const char* code : codes) places.push_back(WorldV3Outlines::OnMap(Land(code).position));
    Eye().FocusCameraOnPoints(places, covered);
    for (const char* code : codes) {
      const Vec2 pixel = PixelOf(code);
      EXPECT_GT(pixel.x, covered.side * unit - slack) << code;
      EXPECT_LT(pixel.x, width - covered.side * unit + slack) << code;
      EXPECT_GT(pixel.y, covered.bottom * unit - slack) << code;
      EXPECT_LT(pixel.y, height - covered.top * unit + slack) << code;
    }
  }
}

TEST_F(FullMap, AFullCountryIsShownFirstAndThenTheChoice) {
  Take("FR");
  const WorldV3CountryModel* chosen = nullptr;
  map_->FillCountryClick.Add(
      [&](const WorldV3CountryModel& country, const WorldV3WorldOpenModel&) { chosen = &country; });
  WorldV3WorldOpenModel open;
  open.openType = WorldV3WorldOpenTypes::Choose;
  map_->Show(open);
  Frames(0.8f);
  Look("choice-taken");
  EXPECT_NEAR(PixelOf("FR").x, width / 2.0f, width / 8.0f);
  EXPECT_NEAR(PixelOf("FR").y, height / 2.0f, height / 8.0f);
  Touch(Input::Touch::Press, PixelOf("BE"));
  Touch(Input::Touch::Release, PixelOf("BE"));
  EXPECT_EQ(chosen, nullptr);  // the player first sees the country being taken
  Frames(4.5f);
  Look("choice");
  const Vec2 corner{3, 3};
  Touch(Input::Touch::Press, corner);  // the sea
  Touch(Input::Touch::Release, corner);
  EXPECT_EQ(chosen, nullptr);
  Frames(0.5f);
}

TEST_F(FullMap, AWonCountryStaysFullAndShrinksIntoItsPlace) {
  object_->Get<WorldV3ContinentSegmentationController>()->UnlockContinentAndSave(Land("US").Continent);
  Take("US");
  map_->PlayerCurrentCountry = &Land("US");
  map_->Show({.openType = WorldV3WorldOpenTypes::Choose});
  const auto all = object_->FindAllBelow<Renderer>();
  const auto isFilling = [](const auto& one) { return one->Object().Name() == "Filling"; };
  const Renderer& land = **std::ranges::find_if(all, isFilling);
  const float before = -Eye().Place().Position().z;
  for (int i = 0; i < 50; ++i) {
    Frames(0.05f);
    EXPECT_EQ(land.overrides.Number("_FillAmount"), 1) << i;
  }
  EXPECT_GT(-Eye().Place().Position().z, 1.3f * before);
  Frames(4);
  Look("choice-united-states");
  for (const WorldV3CountryModel* country : map_->MapView()->ChoosableCountries()) {
    const Vec2 pixel = PixelOf(country->code.c_str());
    EXPECT_NEAR(pixel.x, width / 2.0f, width * 0.3f) << country->code;
    EXPECT_NEAR(pixel.y, height / 2.0f, height * 0.25f) << country->code;
  }
}

TEST_F(FullMap, TinyCountriesAreOfferedOnlyWithoutOthers) {
  const auto offered = [this] {
    map_->Show({.openType = WorldV3WorldOpenTypes::Choose});
    std::string codes;
    for (const WorldV3CountryModel* country : map_->MapView()->ChoosableCountries()) codes += country->code + " ";
    return codes;
  };
  object_->Get<WorldV3ContinentSegmentationController>()->UnlockContinentAndSave(Land("US").Continent);
  for (const auto& [taken, choice] : {std::pair("US", "MX CA GL "), std::pair("CA", "GL MX ")}) {
    Take(taken);
    map_->PlayerCurrentCountry = &Land(taken);
    EXPECT_EQ(offered(), choice);
  }
}

TEST_F(FullMap, LargeCountriesFurtherAwayAreOfferedBeforeTinyNeighbours) {
  object_->Get<WorldV3ContinentSegmentationController>()->UnlockContinentAndSave(Land("FR").Continent);
  object_->Get<WorldV3ContinentSegmentationController>()->UnlockContinentAndSave(Land("PL").Continent);
  for (const char* code : {"GB", "IE", "BE", "NL", "LU", "DE", "CH", "FR"}) Take(code);  // Monaco and Jersey are left
  map_->PlayerCurrentCountry = &Land("FR");
  map_->Show({.openType = WorldV3WorldOpenTypes::Choose});
  const WorldV3Countries& choice = map_->MapView()->ChoosableCountries();
  EXPECT_EQ(choice.size(), 3u);
  EXPECT_TRUE(std::ranges::none_of(choice, &WorldV3CountryModel::isTiny));
}

TEST_F(FullMap, OpensWithTheQuestInView) {
  GiveQuest("UA", false);
  map_->Show({});
  for (const char* country : {"FR", "UA"}) {
    EXPECT_GT(PixelOf(country).x, 0) << country;
    EXPECT_LT(PixelOf(country).x, width) << country;
  }
}

TEST_F(FullMap, TheChoiceAppearsAfterTheMapWasHidden) {
  Take("FR");
  map_->Show({.openType = WorldV3WorldOpenTypes::Choose});
  Frames(1);
  map_->Object().SetActive(false);
  Frames(0.1f);
  map_->Object().SetActive(true);
  Frames(8);
  EXPECT_TRUE(map_->MapView()->chooseCountryToFillPanel->Object().IsActive());
  EXPECT_TRUE(Eye().IsMobileTouchEnabled());
}

TEST_F(FullMap, ACountryCanBeOfferedAgainOrReplaced) {
  map_->Show({});
  WorldV3CountryView &first = *map_->GetCountryView(&Land("ES")), &second = *map_->GetCountryView(&Land("PT"));
  for (int time = 0; time < 2; ++time) first.ShowPickIndicator(0);
  first.Clear();
  second.ShowPickIndicator(0);
  Frames(0.1f);
  const auto marks = object_->FindAllBelow<WorldV3AbstractCountryIndicatorView>();
  ASSERT_EQ(marks.size(), 1u);
  EXPECT_EQ(marks.front()->CountryModel, &Land("PT"));
}

TEST_F(FullMap, ACountryThatIsNoLongerOfferedLeavesOtherOffersUnchanged) {
  map_->Show({});
  const auto raised = [this] {
    const auto all = object_->FindAllBelow<Renderer>();
    return std::ranges::count_if(all, [](const auto& one) { return one->Object().Name() == "Choice"; });
  };
  for (const char* code : {"ES", "PT", "PT", "BE"}) map_->GetCountryView(&Land(code))->ShowPickIndicator(0);
  Frames(0.1f);
  EXPECT_EQ(raised(), 3);
  map_->GetCountryView(&Land("PT"))->HidePickIndicator();
  Frames(0.1f);
  EXPECT_EQ(raised(), 2);
  map_->GetCountryView(&Land("ES"))->Clear();
  Frames(0.1f);
  EXPECT_EQ(raised(), 1);
}

TEST_F(FullMap, ALostShieldDisappearsOnAllCountriesOfTheRival) {
  WorldV3PlayerModel rival;
  rival.id = 1;
  world_->ChangeState().attackPools.push_back({{rival}});
  Take("FR");
  const WorldV3Countries choice = world_->GetPickableCountries(false, true);
  for (const std::size_t i : {0u, 1u}) world_->SetCountryOwner(*choice[i], world_->AllOpponents().front());
  map_->Show({.openType = WorldV3WorldOpenTypes::ChooseInstantly});
  Frames(1);
  const auto marks = object_->FindAllBelow<WorldV3OpponentCountryIndicatorView>();
  ASSERT_EQ(marks.size(), 2u);
  const auto filled = [&](std::size_t mark) {
    return std::ranges::count_if(marks[mark]->shields, [](const auto& shield) { return shield->Color().a == 1; });
  };
  EXPECT_EQ(filled(0), 3);
  --world_->AllOpponents().front()->shields;
  world_->ShieldsChange.Raise(*choice[0]);
  EXPECT_EQ(filled(0), 2);
  EXPECT_EQ(filled(1), 2);
  Frames(0.1f);
  --world_->AllOpponents().front()->shields;
  world_->ShieldsChange.Raise(*choice[0]);  // as after a quick tap
  Frames(1);
  EXPECT_NEAR(marks[0]->Place().LocalRotation().ToEuler().z, 0, 0.01);
  EXPECT_NEAR(marks[0]->shields[0]->Place().Parent()->Scale().x, 1, 0.001);
  Frames(0.5f);
}

TEST_F(FullMap, TheQuestIndicatorLeavesTheMapWithItsQuest) {
  map_->Show({});
  WorldV3CountryView& country = *map_->GetCountryView(&Land("PL"));
  WorldV3ActiveQuestModel quest;
  quest.country = &Land("PL");
  const auto clock = country.ShowQuestIndicator(quest);
  Frames(0.2f);
  EXPECT_TRUE(clock->Object().IsActive()) << "the clock must shrink before it disappears";
  Frames(0.4f);
  EXPECT_FALSE(clock->Object().IsActive());
}

TEST_F(FullMap, SetObjectPositionToCenterKeepsTheParentsPlane) {
  map_->Show({});
  GameObject& layer = object_->AddChild("Layer", {.position = {7, 0, -3}});
  Transform& thing = layer.AddChild("Thing", {.position = {1, 2, 5}}).Place();
  const WorldV3CountryView& country = *map_->GetCountryView(&Land("PL"));
  country.SetObjectPositionToCenter(thing);
  const Vec2 middle = WorldV3Outlines::OnMap(Land("PL").position);
  EXPECT_LT((thing.Position() - Vec3{middle.x, middle.y, -3}).Length(), 1e-3f);
}

TEST_F(FullMap, ACountryWithinAnotherCanBeTapped) {
  const WorldV3CountryModel* tapped = nullptr;
  map_->OwnCountryChange.Add([&](const WorldV3CountryModel* country, int) { tapped = country; });
  for (const auto& [small, large] : {std::pair{"LS", "ZA"}, {"SM", "IT"}}) {
    for (const char* code : {small, large}) {
      Take(code);
      map_->Show({});
      Frames(0.2f);
      object_->FindBelow<WorldV3MapInputController>()->Click.Raise(WorldV3Outlines::OnMap(Land(small).position));
      EXPECT_EQ(tapped, &Land(small)) << code;
      map_->SetEnabled(false);
      Frames(0.1f);
    }
  }
}

TEST_F(FullMap, DraggingTheMapByAFlagIsNoTap) {
  Take("FR");
  map_->Show({});
  Frames(0.3f);
  int taps = 0;
  map_->OwnCountryChange.Add([&](const WorldV3CountryModel* country, int) { taps += country != nullptr; });
  for (const float way : {20.0f, 0.0f}) {  // movement of the finger, in pixels
    const Vec2 flag = PixelOf("FR");
    Touch(Input::Touch::Press, flag);
    for (float x = 0; x <= way; x += 5) Touch(Input::Touch::Move, flag + Vec2{x, 0});
    Touch(Input::Touch::Release, flag + Vec2{way, 0});
    EXPECT_EQ(taps, way == 0 ? 1 : 0);
    Frames(1);
  }
}

TEST_F(FullMap, ATapThatStopsTheGlidingMapSelectsNothing) {
  Take("FR");
  int chosen = 0;
  map_->OwnCountryChange.Add([&](const WorldV3CountryModel* country, int) { chosen += country != nullptr; });
  const auto tap = [](Vec2 pixel) {
    Touch(Input::Touch::Press, pixel);
    Touch(Input::Touch::Release, pixel);
  };
  for (const bool isOnFlag : {true, false}) {
    map_->Show({});
    Frames(0.3f);
    Touch(Input::Touch::Press, {270, 600});
    for (int i = 1; i <= 10; ++i) Touch(Input::Touch::Move, {270 - 8.0f * static_cast<float>(i), 600});
    Touch(Input::Touch::Release, {190, 600});
    const float before = PixelOf("FR").x;
    Frames(0.05f);
    const Vec2 place = isOnFlag ? PixelOf("FR") : Vec2{270, 700};
    ASSERT_LT(PixelOf("FR").x, before - 5) << "the map must still glide";
    tap(place);
    const float halted = PixelOf("FR").x;
    Frames(0.2f);
    EXPECT_NEAR(PixelOf("FR").x, halted, 0.5f) << isOnFlag;
    EXPECT_EQ(chosen, 0);
    tap(isOnFlag ? PixelOf("FR") : place);
    EXPECT_TRUE(Eye().IsAnimating()) << isOnFlag;  // the camera flies there
    EXPECT_EQ(chosen, isOnFlag ? 1 : 0);
    chosen = 0;
    Frames(1);
    map_->SetEnabled(false);
    Frames(0.1f);
  }
}

TEST_F(FullMap, TheBannerOfTheChoiceKeepsItsScale) {
  Take("FR");
  map_->Show({});
  Transform& banner = object_->FindBelow<WorldV3MapView>()->chooseCountryToFillPanel->Place();
  banner.SetScale(0.8f);
  for (const float seconds : {0.2f, 1.0f}) {  // the first time, the choice is still growing when the map opens again
    map_->Show({.openType = WorldV3WorldOpenTypes::ChooseInstantly});
    Frames(seconds);
  }
  EXPECT_NEAR(banner.Scale().x, 0.8f, 0.001f);
}

TEST_F(FullMap, SwipesLeadFromOneOwnedCountryToTheNext) {
  for (const char* code : {"ES", "FR", "PL"}) Take(code);
  map_->Show({});
  Frames(0.2f);
  const WorldV3CountryModel* shown = nullptr;
  map_->OwnCountryChange.Add([&](const WorldV3CountryModel* country, int) { shown = country; });
  struct Case {
    Vec2 way;  // in pixels; a canvas unit is half a pixel
    const char* next;
  };
  for (const auto& [way, next] :
       {Case{{-60, 0}, "PL"}, {{60, 0}, "ES"}, {{0, 60}, "ES"}, {{-40, 40}, "PL"}, {{-40, 0}, "FR"}}) {
    map_->LookAfter(&Land("FR"));
    Frames(0.5f);
    const Vec2 start = {270, 480};
    Touch(Input::Touch::Press, start);
    Touch(Input::Touch::Move, start + way);
    Touch(Input::Touch::Release, start + way);
    EXPECT_EQ(shown, &Land(next)) << way.x << " " << way.y;
    Frames(0.5f);
  }
}

TEST_F(FullMap, TheFlagOfASmallCountryIsShownOnlyWhileItIsSelected) {
  Take("LU");
  map_->Show({});
  Frames(0.1f);
  const auto flag = object_->FindBelow<WorldV3UpgradeIndicatorView>();
  map_->LookAfter(&Land("LU"));
  Frames(0.5f);
  EXPECT_GT(flag->Place().Scale().x, 1);
  map_->LookAfter(nullptr);
  Frames(0.5f);
  EXPECT_EQ(flag->Place().Scale().x, 0) << "the flag must be hidden again, since it would cover the small country";
}

TEST_F(FullMap, NoOwnedFlagCoversTheClockOfAQuest) {
  GiveQuest("BE", false);
  Take("LU");
  map_->Show({});
  Frames(0.5f);
  std::string taps;
  map_->QuestClick.Add([&](const WorldV3CountryModel&) { taps += "quest "; });
  map_->OwnCountryChange.Add([&](const WorldV3CountryModel* country, int) { taps += country ? "own " : ""; });
  const Rect &clock = *object_->FindBelow<WorldV3QuestIndicatorView>()->Get<Rect>(),
             &flag = *object_->FindBelow<WorldV3UpgradeIndicatorView>()->Get<Rect>();
  const float flagWidth = flag.Size().x * flag.Place().Scale().x, clockWidth = clock.Size().x * clock.Place().Scale().x;
  const float from = flag.Center().x - flagWidth / 2, to = clock.Center().x + clockWidth / 2;
  ASSERT_LT(from, to) << "the clock and the flag must overlap, otherwise this test proves nothing";
  for (const float x : {(from + to) / 2, to + 5}) {
    const Vec2 pixel = Vec2{x, flag.Center().y} * (width / 1080.0f);
    Touch(Input::Touch::Press, pixel);
    Touch(Input::Touch::Release, pixel);
    object_->FindBelow<scenes::WorldV3StartQuestPanelView>()->closeButton->Clicked.Raise();
  }
  EXPECT_EQ(taps, "quest own ");
}

TEST_F(FullMap, TheClockOfAQuestDoesNotCoverASelectedFlag) {
  GiveQuest("BE", false);
  Take("LU");
  map_->Show({});
  Frames(0.5f);
  const auto flag = object_->FindBelow<WorldV3UpgradeIndicatorView>();
  std::string taps;
  flag->Get<Button>()->Clicked.Add([&] { taps += "own "; });
  object_->FindBelow<WorldV3QuestIndicatorView>()->Get<Button>()->Clicked.Add([&] { taps += "quest "; });
  for (const WorldV3CountryModel* country : {&Land("LU"), static_cast<const WorldV3CountryModel*>(nullptr)}) {
    map_->LookAfter(country);
    Frames(0.5f);
    const Vec2 pixel = flag->Get<Rect>()->Center() * (width / 1080.0f);
    Touch(Input::Touch::Press, pixel);
    Touch(Input::Touch::Release, pixel);
  }
  EXPECT_EQ(taps, "own quest ");
}

TEST_F(FullMap, ANewQuestAppearsAfterTheSelectedCountryIsClosed) {
  GiveQuest("BE", true);
  Take("LU");
  map_->Show({});
  Frames(0.1f);
  map_->LookAfter(&Land("LU"));
  WorldV3QuestController& quests = *WorldV3QuestController::Instance();
  WorldV3ActiveQuestModel next = *quests.ActiveQuest();
  next.isCompleted = false;
  quests.Restore(next, {});
  Frames(0.5f);
  EXPECT_FALSE(object_->FindBelow<WorldV3QuestIndicatorView>()) << "the clock must wait, since it would cover the flag";
  map_->LookAfter(nullptr);
  Frames(0.1f);
  EXPECT_TRUE(object_->FindBelow<WorldV3QuestIndicatorView>());
}

TEST_F(FullMap, OnlyOwnedCountriesCanBeSelected) {
  Take("FR");
  map_->Show({});
  Frames(0.1f);
  map_->LookAfter(&Land("PL"));
  EXPECT_EQ(world_->StateModel().countryUpgradeStates.size(), 1u)
      << "a country of another owner must not count as completed";
  EXPECT_FALSE(object_->FindBelow<scenes::WorldV3UpgradePanelView>()->Object().IsActive());
}

TEST_F(FullMap, FlagsHaveTheirSizeWhenTheCameraJumpsLateInAFrame) {
  Take("FR");
  map_->Show({});
  Frames(0.1f);
  CallAfter(map_, Seconds(0), [] {
    Eye().SetLookAt(WorldV3Outlines::OnMap(Land("FR").position),
                    {.zoomLevel = WorldV3CameraZoomLevels::Close, .duration = 0});
  });
  Frames(0.1f);
  const auto flag = object_->FindBelow<WorldV3UpgradeIndicatorView>();
  EXPECT_FLOAT_EQ(flag->Place().Scale().x, Eye().GenericIndicatorScale);
}

TEST_F(FullMap, TheProgressOfACountryIsShownWithinItsBorders) {
  WorldV3PersistenceController().SetCurrentCountryCode("US");
  map_->PlayerCurrentCountry = &Land("US");
  map_->Show({});
  Frames(0.1f);
  const auto heightOf = [this](const std::string& name) {
    for (const Ref<Rect>& area : object_->FindAllBelow<Rect>()) {
      if (area->Object().Name() == name && area->Place().Parent()->Object().Name() == "Filling")
        return area->Center().y;
    }
    return NAN;
  };
  EXPECT_NEAR(heightOf("Progress"), heightOf("Flag"), 5)
      << "the progress must be at the height of the flag, since Mexico is below the flag";
}

TEST_F(FullMap, TheCountryOfAQuestIsCelebratedWhenAnotherOneWasRegained) {
  GiveQuest("PL", true);
  for (const char* code : {"PL", "FR"}) Take(code);
  map_->Show({.openType = WorldV3WorldOpenTypes::RewardForLastQuest});
  Frames(0.1f);
  EXPECT_NEAR(PixelOf("PL").x, width / 2.0f, width / 8.0f);
  Frames(5);
}

TEST_F(FullMap, TheLogClosesForAChoice) {
  Take("FR");
  world_->AddPendingActivityLogEntry(Land("BE"), {}, WorldV3AttackLogEntryTypes::Attack);
  map_->Show({});
  const auto log = object_->FindBelow<scenes::WorldV3ActivityLogPanelView>();
  ASSERT_TRUE(log->IsShowing());
  map_->Show({.openType = WorldV3WorldOpenTypes::ChooseInstantly});
  EXPECT_FALSE(log->IsShowing());
  Frames(0.1f);
  EXPECT_TRUE(Eye().IsMobileTouchEnabled()) << "the closed log must release the map";
}

TEST_F(FullMap, ALostCountryIsToldBeforeTheChoiceThatMayOfferIt) {
  Take("FR");
  const auto log = [this] { return object_->FindBelow<scenes::WorldV3ActivityLogPanelView>(); };
  const auto offersCountries = [this] { return map_->MapView()->chooseCountryToFillPanel->Object().IsActive(); };
  for (const auto type : {WorldV3WorldOpenTypes::ChooseInstantly, WorldV3WorldOpenTypes::Choose}) {
    world_->AddPendingActivityLogEntry(Land("BE"), {}, WorldV3AttackLogEntryTypes::Takeover);
    map_->Show({.openType = type});
    Frames(6);
    ASSERT_TRUE(log()->IsShowing());
    EXPECT_FALSE(offersCountries());
    map_->GoBack();
    Frames(0.5f);
    EXPECT_FALSE(log()->IsShowing());
    EXPECT_TRUE(offersCountries());
    EXPECT_TRUE(Eye().IsMobileTouchEnabled());
    map_->SetEnabled(false);
  }
  world_->AddPendingActivityLogEntry(Land("BE"), {}, WorldV3AttackLogEntryTypes::Attack);
  map_->Show({.openType = WorldV3WorldOpenTypes::ChooseInstantly});
  Frames(0.1f);
  EXPECT_TRUE(offersCountries()) << "an attack without a loss can wait";
}

TEST_F(FullMap, WithoutAQuestNoRewardIsShown) {
  Take("FR");
  world_->AddPendingActivityLogEntry(Land("BE"), {}, WorldV3AttackLogEntryTypes::Attack);
  map_->Show({.openType = WorldV3WorldOpenTypes::RewardForLastQuest});
  EXPECT_TRUE(map_->MapView()->footerContainer->IsActive());
  EXPECT_TRUE(object_->FindBelow<scenes::WorldV3ActivityLogPanelView>()->IsShowing());
}

TEST_F(FullMap, StartingAQuestPassesOnHowTheMapWasOpened) {
  GiveQuest("PL", false);
  map_->Show({.wasQuestFailed = true});
  std::vector<std::pair<std::string, bool>> begun;
  map_->FillCountryClick.Add([&](const WorldV3CountryModel& country, const WorldV3WorldOpenModel& open) {
    begun.emplace_back(country.code, open.wasQuestFailed);
  });
  map_->QuestClick.Raise(Land("PL"));
  object_->FindBelow<scenes::WorldV3StartQuestPanelView>()->startButton->Clicked.Raise();
  EXPECT_EQ(begun, (std::vector<std::pair<std::string, bool>>{{"PL", true}}));
}

TEST_F(FullMap, CountriesFillOneAfterAnother) {
  map_->Show({});
  const auto all = object_->FindAllBelow<Renderer>();
  const auto isFilling = [](const auto& one) { return one->Object().Name() == "Filling"; };
  const Renderer& land = **std::ranges::find_if(all, isFilling);
  for (const char* code : {"ES", "PT"}) {
    WorldV3CountryView& country = *map_->GetCountryView(&Land(code));
    country.PrepareFillAnimation();
    Frames(0.1f);
    EXPECT_EQ(land.overrides.Number("_FillAmount"), 0) << code;
    country.PlayFillAnimation(0, 1);
    Frames(0.8f);
    EXPECT_EQ(land.overrides.Number("_FillAmount"), 1) << code;
    EXPECT_GT(land.overrides.Number("_BlendLerp"), 0) << "the country must flash";
  }
}

TEST_F(FullMap, ALargeCountryGetsUpToFourTimesTheConfetti) {
  map_->Show({});
  WorldV3MapView& view = *map_->MapView();
  view.confetti->count = 100;
  const float france = map_->GetCountryView(&Land("FR"))->Bounds().Size().Length();
  view.confettiBurstCountMultiplier = 1 / (france - 1);
  const struct {
    const char* code;
    float scale;
    int count;
  } cases[] = {{"FR", 1, 200}, {"RU", 1, 400}, {"FR", france, 100}};
  for (const auto& one : cases) {
    view.confetti->Place().SetScale(one.scale);
    Routines::Start(view.PlayCountryUnlockAnimation(map_->GetCountryView(&Land(one.code))), &view);
    Frames(2.3f);
    EXPECT_EQ(view.confetti->count, one.count) << one.code << one.scale;
  }
}

TEST_F(FullMap, EachCountryHasOnlyOneFlag) {
  const auto flags = [this] {
    return std::ranges::count_if(object_->FindAllBelow<Rect>(),
                                 [](const auto& area) { return area->Object().Name() == "Land PL"; });
  };
  map_->Show({});
  Frames(0.1f);
  EXPECT_EQ(flags(), 1);
  map_->MapView()->ShowUIAndCountryIndicatorsAnimated();
  Frames(0.1f);
  EXPECT_EQ(flags(), 1);
}

TEST_F(FullMap, AnUnlockWithoutAContinentIsIgnored) {
  GiveQuest("FR", true);
  Take("FR");
  map_->Show(
      {.openType = WorldV3WorldOpenTypes::RewardForLastQuest, .unlockContinent = WorldV3PendingContinentUnlockModel()});
  Frames(6);
  EXPECT_TRUE(map_->MapView()->footerContainer->IsActive());
}

TEST_F(FullMap, RedrawingTheMapEndsTheGlowOfAContinent) {
  map_->Show({});
  const auto renderers = object_->FindAllBelow<Renderer>();
  const auto outline =
      std::ranges::find_if(renderers, [](const auto& renderer) { return renderer->Object().Name() == "Outline"; });
  ASSERT_NE(outline, renderers.end());
  map_->MapView()->sights->GlowAround(Land("FR").Continent);
  Frames(0.5f);
  EXPECT_TRUE((*outline)->Object().IsActive());
  map_->UpdateView();
  Frames(1);
  EXPECT_FALSE((*outline)->Object().IsActive());
}

TEST_F(FullMap, AContinentLightsUpEquallyFastAtAnyFrameRate) {
  map_->Show({});
  const WorldV3ContinentModel* const continent = Land("FR").Continent;
  const auto view = object_->FindBelow<WorldV3ContinentMapView>();
  const double expected = 0.05 * static_cast<double>(continent->Countries().size()) + 0.4;
  Graphics::SetDrawing(false);
  for (const int rate : {60, 15}) {
    const RoutineHandle opening = Routines::Start(view->PlayContinentUnlockAnimation({continent, 1, 1}), view.Get());
    double seconds = 0;
    for (; opening.IsRunning() && seconds < 20; seconds += 1.0 / rate) Loop::RunFrame(1.0 / rate);
    EXPECT_NEAR(seconds, expected, 2.0 / rate) << rate;
  }
  Graphics::SetDrawing(true);
}

TEST_F(FullMap, ARivalsFlagLightsUpWithItsContinent) {
  const WorldV3ContinentModel* const continent = Land("JP").Continent;
  WorldV3PlayerModel rival;
  rival.id = 1;
  world_->ChangeState().attackPools.push_back({{rival}});
  world_->SetCountryOwner(Land("JP"), world_->AllOpponents().front());
  Take("FR");
  world_->ChangeState().unlockedContinents = {Land("FR").Continent->id, continent->id};
  map_->Show({.openType = WorldV3WorldOpenTypes::Choose, .unlockContinent = {{continent, 1, 1}}});
  const auto light = [this](const std::string& code) {
    for (const auto& flag : object_->FindAllBelow<Picture>()) {
      if (flag->Object().Name() == "Flag" && flag->Place().Parent()->Object().Name() == "Land " + code) {
        return flag->Color().a;
      }
    }
    return 0.0f;
  };
  Frames(0.1f);
  for (const char* code : {"JP", "CN"}) EXPECT_EQ(light(code), 0.5f) << code;
  std::map<std::string, float> brightest;
  for (int i = 0; i < 300 && !map_->MapView()->chooseCountryToFillPanel->Object().IsActive(); ++i) {
    for (const char* code : {"JP", "CN"}) brightest[code] = std::max(brightest[code], light(code));
    Frames(0.1f);
  }
  for (const char* code : {"JP", "CN"}) {
    EXPECT_EQ(brightest[code], 1) << code;
    EXPECT_EQ(light(code), 0.5f) << code << " must not look like another country to choose";
  }
}

TEST_F(FullMap, NoFaceIsShownOnAClosedContinent) {
  const WorldV3ContinentModel* const continent = Land("JP").Continent;
  WorldV3PlayerModel rival;
  rival.id = 1;
  world_->ChangeState().attackPools.push_back({{rival}});
  world_->SetCountryOwner(Land("JP"), world_->AllOpponents().front());
  object_->Get<WorldV3ContinentSegmentationController>()->UnlockContinentAndSave(continent);
  const auto faces = [this] { return object_->FindAllBelow<WorldV3OpponentProfileView>().size(); };
  map_->Show({.unlockContinent = {{continent, 1, 1}}});
  EXPECT_EQ(faces(), 0u);
  map_->Show({});
  EXPECT_EQ(faces(), 1u);
  WorldV3ContinentMapView& continents = *map_->MapView()->continentMapView;
  continents.WorldOpenModel.unlockContinent = {continent, 1, 1};
  continents.UpdateView();
  EXPECT_EQ(faces(), 0u);
}

TEST_F(FullMap, RedrawingTheMapEndsTheFlightOfAFlag) {
  Take("FR");
  const WorldV3WorldOpenModel open = {.openType = WorldV3WorldOpenTypes::Choose,
                                      .unlockContinent = {{Land("JP").Continent, 8, 8}}};
  map_->Show(open);
  const WorldV3ContinentHudView& panel = *map_->MapView()->continentMapView->continentHudView;
  Frames(2.5f);
  EXPECT_TRUE(panel.flagParticle->Object().IsActive());
  map_->Show(open);
  EXPECT_FALSE(panel.flagParticle->Object().IsActive());
  Frames(2);
  EXPECT_EQ(panel.countText->Text(), "7/8");
}

TEST_F(FullMap, ASecondFlyingFlagIsShownToItsEnd) {
  map_->Show({});
  WorldV3ContinentHudView& panel = *map_->MapView()->continentMapView->continentHudView;
  panel.SetProgress(3, 8, false);
  panel.AnimateProgressTo(4, *map_->GetCountryView(&Land("FR")));
  Frames(0.6f);
  panel.AnimateProgressTo(5, *map_->GetCountryView(&Land("ES")));
  Frames(0.9f);
  EXPECT_TRUE(panel.flagParticle->Object().IsActive());
  Frames(1.5f);
  EXPECT_EQ(panel.countText->Text(), "5/8");
}

TEST_F(FullMap, ASubscriberOfAnOpenedContinentMayCloseOrReopenTheMap) {
  GiveQuest("FR", true);
  Take("FR");
  const base::LogCapture log;
  for (const bool closes : {false, true}) {
    map_->Show(
        {.openType = WorldV3WorldOpenTypes::RewardForLastQuest, .unlockContinent = {{Land("JP").Continent, 8, 8}}});
    int opened = 0;
    map_->MapView()->continentMapView->ContinentUnlockFinish.Add([&] {
      ++opened;
      closes ? map_->SetEnabled(false) : map_->Show({.openType = WorldV3WorldOpenTypes::ChooseInstantly});
    });
    Frames(20);
    EXPECT_EQ(opened, 1);
    EXPECT_TRUE(closes || !map_->MapView()->footerContainer->IsActive())
        << "the buttons must be hidden while the player chooses a country";
    map_->SetEnabled(false);
  }
  EXPECT_FALSE(log.Has("Error")) << log.text;
}

TEST_F(FullMap, TheFlagAndTickOfAContinentKeepTheirScale) {
  map_->Show({});
  WorldV3ContinentHudView& panel = *map_->MapView()->continentMapView->continentHudView;
  for (const Ref<Picture>& picture : {panel.flagParticle, panel.checkmark}) picture->Place().SetScale(0.8f);
  panel.flagScaleCurve = Curve::Linear(0, 1, 1, 0.5f);
  panel.SetProgress(1, 3, false);
  panel.AnimateProgressTo(2, *map_->GetCountryView(&Land("FR")));
  panel.PlayCompletedAnimation();
  Frames(0.2f);
  EXPECT_NEAR(panel.flagParticle->Place().Scale().x, 0.8f, 0.05f);
  Frames(0.99f);
  EXPECT_NEAR(panel.flagParticle->Place().Scale().x, 0.4f, 0.05f);
  EXPECT_EQ(panel.countText->Text(), "1/3");
  Frames(1);
  EXPECT_EQ(panel.countText->Text(), "2/3");
  EXPECT_FLOAT_EQ(panel.checkmark->Place().Scale().x, 0.8f);
}

TEST_F(FullMap, TheWholeWorldsChestIsTickedWhenAllCountriesAreOwned) {
  map_->Show({});
  WorldV3ContinentHudView& panel = *map_->MapView()->continentMapView->continentHudView;
  panel.SetContinent(nullptr);
  for (const int owned : {2, 3}) {
    panel.SetProgress(owned, 3, false);
    panel.ResetCompletedState();
    EXPECT_EQ(panel.checkmark->IsAwake(), owned == 3);
  }
}

TEST_F(FullMap, TheContinentPanelReturnsWithTheInterface) {
  map_->Show({});
  WorldV3ContinentHudView& panel = *map_->MapView()->continentMapView->continentHudView;
  panel.Get<Rect>()->SetPosition({30, panel.posYOut});  // a scene may place the panel beside the middle
  const Vec2 place = panel.Get<Rect>()->Position();
  for (const bool isShown : {true, false}) {  // also if only the other panels are hidden
    panel.ToggleShow(false, false);           // as after the flag of a full country
    EXPECT_NE(panel.Get<Rect>()->Position(), place);
    map_->MapView()->ToggleUI(isShown);
    EXPECT_EQ(panel.Get<Rect>()->Position(), place) << isShown;
  }
}

TEST_F(FullMap, PanelsLeftActiveInTheSceneAreHiddenUntilRequested) {
  GiveQuest("BE", false);
  GameObject& screen = object_->AddChild("Screen");
  screen.SetActive(false);
  Rect& area = screen.Add<Canvas>().Area();
  scenes::WorldV3UpgradePanelView& country = scenes::AddUpgradePanel(area);
  scenes::WorldV3StartQuestPanelView& quest = scenes::AddQuestPanel(area);
  for (GameObject* panel : {&country.Object(), &quest.Object()}) panel->SetActive(true);
  screen.SetActive(true);
  EXPECT_FALSE(country.Object().IsActive() || quest.Object().IsActive());
  country.SetEnabled(true, true);
  quest.Show();
  EXPECT_TRUE(country.Object().IsActive() && quest.Object().IsActive());
}

TEST_F(FullMap, GemsRaiseTheYieldOfACountryUpToItsLastLevel) {
  object_->Add<WorldV3EconomyController>();
  for (const char* code : {"FR", "BE"}) Take(code);
  map_->Show({});
  Frames(0.2f);
  CurrencyManager::AddGem(9 - CurrencyManager::GetGem());
  map_->LookAfter(&Land("FR"));
  Frames(0.5f);
  const auto panel = object_->FindBelow<scenes::WorldV3UpgradePanelView>();
  EXPECT_FALSE(panel->upgradeButton->IsInteractable()) << "one gem is missing, so the button must be disabled";
  CurrencyManager::AddGem(32);
  EXPECT_TRUE(panel->upgradeButton->IsInteractable());
  for (int level = 1; level <= 5; ++level) panel->upgradeButton->Clicked.Raise();
  Frames(0.5f);
  Look("upgrade");
  EXPECT_EQ(CurrencyManager::GetGem(), 1);
  EXPECT_EQ(panel->currentYield->Text(), "+50 / HOUR");
  EXPECT_FALSE(panel->upgradeYield->Object().IsActiveInScene());
  EXPECT_TRUE(panel->completedState->Object().IsActiveInScene());
  panel->rightButton->Clicked.Raise();
  panel->rightButton->Clicked.Raise();
  Frames(0.6f);
  Look("upgrade-next");
  EXPECT_EQ(panel->countryTitle->Text(), "Belgium");
  EXPECT_EQ(panel->currentYield->Text(), "+10 / HOUR");
  panel->closeButton->Clicked.Raise();
  Frames(0.3f);
  EXPECT_FALSE(panel->Object().IsActive());
}

TEST_F(FullMap, TheBallBouncesOnOneSpotWhileItSpins) {
  map_->Show({});
  const Transform& skin = *object_->FindBelow<SagaMapPlayerAvatar>()->ballParent;
  const Vec2 spot = map_->MapView()->playerSkinView->PlaceOnMap();
  float turned = 0, away = 0;
  for (int i = 0; i < 100; ++i) {
    Frames(0.1f);
    const Vec3 middle = skin.ToWorld({0, 0.25f, 0});
    away = std::max(away, (Vec2{middle.x, middle.y} - spot).Length());
    turned = std::max(turned, std::abs(skin.Up().x));
  }
  EXPECT_GT(turned, 0.5f);
  EXPECT_LT(away, 0.2f * (skin.ToWorld({0, 0.25f, 0}) - skin.Position()).Length())
      << "the ball must stay within a fifth of its radius";
}

TEST_F(FullMap, TheBallStaysAboveItsCountryAtEachZoomLevel) {
  using enum WorldV3CameraZoomLevels;
  map_->Show({});
  const WorldV3PlayerSkinView& ball = *map_->MapView()->playerSkinView;
  const Camera& eye = *Eye().Get<Camera>();
  for (const WorldV3CameraZoomLevels level : {Close, Mid}) {
    Eye().SetLookAt(ball.PlaceOnMap(), {.zoomLevel = level, .duration = 0});
    Frames(0.05f);
    const Vec2 place = PointOnCanvas(eye, {ball.PlaceOnMap().x, ball.PlaceOnMap().y, 0});
    const float risen = PointOnCanvas(eye, ball.skinContainer->Position()).y - place.y;
    EXPECT_GT(risen, 5);
    EXPECT_LT(risen, 50);
  }
}

TEST_F(FullMap, ADisabledBallDoesNotHop) {
  map_->Show({});
  WorldV3PlayerSkinView& ball = *map_->MapView()->playerSkinView;
  const Vec2 place = ball.PlaceOnMap();
  ball.SetEnabled(false);
  ball.AnimateHopSkinTo(*map_->GetCountryView(&Land("PL")));
  Frames(0.5f);
  EXPECT_EQ(ball.PlaceOnMap(), place);
}

TEST_F(FullMap, ABallRedirectedDuringAHopStartsFromItsPlace) {
  map_->Show({});
  WorldV3PlayerSkinView& ball = *map_->MapView()->playerSkinView;
  ball.AnimateHopSkinTo(*map_->GetCountryView(&Land("PL")));
  Frames(0.4f);
  const Vec2 place = ball.PlaceOnMap();
  ball.AnimateHopSkinTo(*map_->GetCountryView(&Land("ES")));
  Frames(0.15f);
  EXPECT_EQ(ball.PlaceOnMap(), place) << "the ball must crouch before it hops";
  Frames(1.2f);
  EXPECT_LT((ball.PlaceOnMap() - WorldV3Outlines::OnMap(Land("ES").position)).Length(), 0.01f);
}

TEST_F(FullMap, TheCrownStaysOnTheBallWhileItBouncesAndHops) {
  map_->Show({});
  WorldV3PlayerSkinView& ball = *map_->MapView()->playerSkinView;
  ball.SetCrownEnabled(true);
  for (int step = 0; step < 20; ++step) {
    if (step == 8) map_->AnimateHopSkinTo(Land("PL"));
    Frames(0.1f);
    const Vec2 seen = PointOnCanvas(*Eye().Get<Camera>(), ball.skinInstance->ballVisual->Position());
    EXPECT_TRUE(ball.crown->Object().IsActive());
    EXPECT_LT((ball.crown->Get<Rect>()->Center() - seen).Length(), 70) << step;
  }
}

TEST_F(FullMap, AShadowFollowsItsOwnCurveWhileTheBallHops) {
  map_->Show({});
  WorldV3PlayerSkinView& ball = *map_->MapView()->playerSkinView;
  ball.shadow = Scenes::Active().AddObject("Shadow").Place();
  ball.shadowCurve = Curve::Linear(0.6f, 0, 1.2f, 1);
  const float from = ball.PlaceOnMap().x, to = WorldV3Outlines::OnMap(Land("PL").position).x;
  ball.AnimateHopSkinTo(*map_->GetCountryView(&Land("PL")));
  Frames(0.5f);
  EXPECT_FLOAT_EQ(ball.shadow->Position().x, from);
  EXPECT_EQ(ball.skinInstance->ballVisual->LocalPosition(), Vec3()) << "the ball must not bounce while it hops";
  Frames(0.4f);
  EXPECT_NEAR(ball.shadow->Position().x, (from + to) / 2, (to - from) * 0.1f);
  ball.AnimateHopSkinTo(*map_->GetCountryView(&Land("FR")));  // and returns before the ball has landed
  const float here = ball.PlaceOnMap().x;
  Frames(0.01f);
  EXPECT_NEAR(ball.shadow->Position().x, here, 0.01f);
  ball.AnimateHopSkinTo(*map_->GetCountryView(&Land("PL")));
  Frames(1.3f);
  EXPECT_NEAR(ball.shadow->Position().x, to, 0.01f);
  ball.shadow->Object().Destroy();
}

TEST_F(FullMap, AttacksArePlayedAndListedWhileTheMapIsOpen) {
  using enum WorldV3AttackLogEntryTypes;
  WorldV3PlayerModel rival;
  rival.id = 1;
  rival.playerName = "Ann";
  rival.isInLead = true;
  const auto attack = [&](const char* code, WorldV3AttackLogEntryTypes type) {
    world_->AddPendingActivityLogEntry(Land(code), rival, type);
  };
  attack("BE", Attack);
  world_->ReadActivityLog();
  map_->Show({});
  const auto log = object_->FindBelow<scenes::WorldV3ActivityLogPanelView>();
  EXPECT_FALSE(log->IsShowing());
  attack("ES", Takeover);
  attack("DE", Attack);
  world_->Change.Raise();
  ASSERT_TRUE(log->IsShowing());
  EXPECT_FALSE(Eye().IsMobileTouchEnabled());
  const auto rows = [&] { return log->Object().FindAllBelow<scenes::WorldV3ActivityLogEntryView>().size(); };
  EXPECT_EQ(rows(), 1u);
  Frames(2.4f);
  Look("log");
  EXPECT_EQ(rows(), 2u);
  log->OnCloseClicked();  // ends the playing entry, and then closes the log
  Frames(0.5f);
  EXPECT_FALSE(log->IsShowing());
  EXPECT_TRUE(Eye().IsMobileTouchEnabled());
  EXPECT_EQ(world_->StateModel().attackLogHistoryEntries.size(), 3u);
  map_->ShowActivityLogPanel(false);
  EXPECT_EQ(rows(), 3u);
  Frames(0.5f);
  Look("log-all");

  const auto first = [&] { return log->scroller->RowAt(0)->Get<scenes::WorldV3ActivityLogEntryView>(); };
  scenes::WorldV3ActivityLogPanelView::Entries many(60, world_->StateModel().attackLogHistoryEntries.front());
  many.back().player.playerName = "Zoe";
  log->SetEntries(many);
  EXPECT_LT(rows(), 10u) << "only visible rows may exist";
  EXPECT_EQ(first()->opponentText->Text(), "Zoe");

  object_->Add<HapticController>();
  RemoteConfigsLoader::OnInitialized.Raise();
  TapticManager::SetHapticsEnabled(true);
  int blows = 0;
  const Subscription played = HapticController::Played.Add([&](HapticPreset) { ++blows; });
  log->AnimateNewEntries({many.back()});
  Frames(0.5f);
  EXPECT_TRUE(log->scene->Object().IsActive());
  log->SetEnabled(false);
  log->SetEnabled(true);
  EXPECT_FALSE(log->scene->Object().IsActive()) << "an interrupted attack must be hidden";
  Frames(0.5f);
  EXPECT_EQ(blows, 0) << "an interrupted attack must not be felt";
  HapticController::Played.Remove(played);
}

TEST_F(FullMap, TheLogUsesTheRoomOfADisabledGoldenShieldOffer) {
  object_->Add<WorldV3GoldenShieldController>();
  map_->Show({});
  const auto log = object_->FindBelow<scenes::WorldV3ActivityLogPanelView>();
  log->SetEntries(scenes::WorldV3ActivityLogPanelView::Entries(20));
  for (const bool isOffered : {true, false}) {
    const ConfigOverride<GoldenShieldConfig> shield({.IsEnabled = isOffered});
    log->SetEnabled(true);
    Frames(0.7f);
    Look(isOffered ? "log-shield" : "log-no-shield");
    const auto whole = [&](int row) {
      const Ref<GameObject> object = log->scroller->RowAt(row);
      return object && object->Get<Rect>()->ToCanvas({}).y >= log->scroller->Area().ToCanvas({}).y;
    };
    EXPECT_TRUE(whole(4));
    EXPECT_EQ(whole(5), !isOffered);
  }
}

TEST_F(FullMap, NewLogEntriesWaitUntilTheLogHasPlayedTheOthers) {
  map_->Show({});
  const auto log = object_->FindBelow<scenes::WorldV3ActivityLogPanelView>();
  const auto entry = [](const char* name) {
    WorldV3AttackLogEntryModel made;
    made.player.playerName = name;
    return made;
  };
  const auto names = [&] {
    std::string all;
    for (int i = 0; const auto row = log->scroller->RowAt(i); ++i) {
      all += row->Get<scenes::WorldV3ActivityLogEntryView>()->opponentText->Text();
    }
    return all;
  };
  log->SetEnabled(true);
  log->AnimateNewEntries({entry("a"), entry("b")});
  log->AnimateNewEntries({entry("c")});
  Frames(6);
  EXPECT_EQ(names(), "cba");
  log->SetEnabled(false);
  log->AnimateNewEntries({entry("d")});  // not played while the log is hidden
  log->SetEnabled(true);
  EXPECT_EQ(names(), "dcba");

  Frames(0.5f);
  log->CreateEntry(entry("e"), true);
  const auto height = [&](int row) {
    return log->scroller->RowAt(row)->Get<scenes::WorldV3ActivityLogEntryView>()->container->Center().y;
  };
  const float first = height(0), second = height(1);
  EXPECT_GT(first, second);
  Frames(0.4f);
  EXPECT_NEAR(first - height(0), scenes::WorldV3ActivityLogEntryView::height, 1)
      << "the new row must slide into its place";
  EXPECT_GT(second, height(1) + 100) << "the other rows must make room";
}

TEST_F(FullMap, EveryLostCountryIsPlayedHoweverManyAttacksFollow) {
  using enum WorldV3AttackLogEntryTypes;
  scenes::WorldV3ActivityLogPanelView::Entries news;
  const auto add = [&news](const char* code, WorldV3AttackLogEntryTypes type) {
    news.emplace_back();
    news.back().country = &Land(code);
    news.back().type = type;
  };
  add("BE", Attack);
  add("ES", Takeover);
  for (int i = 0; i < 9; ++i) add("DE", Attack);
  map_->Show({});
  const auto log = object_->FindBelow<scenes::WorldV3ActivityLogPanelView>();
  log->SetEnabled(true);
  log->AnimateNewEntries(news);
  EXPECT_EQ(log->scroller->RowAt(0)->Get<scenes::WorldV3ActivityLogEntryView>()->actionText->Text(),
            scenes::Say("LOG_ATTACKED", Land("DE").Title()));
  Frames(0.5f);
  EXPECT_EQ(log->scene->what->Text(), scenes::Say("LOG_CAPTURED", Land("ES").Title()));
  Frames(8);
  EXPECT_FALSE(log->scene->Object().IsActive()) << "only some of the other attacks are played";
  EXPECT_EQ(log->scroller->RowAt(4)->Get<scenes::WorldV3ActivityLogEntryView>()->actionText->Text(),
            scenes::Say("LOG_CAPTURED", Land("ES").Title()))
      << "the lost country must be among the visible rows";
}

TEST_F(FullMap, TheListStaysCoveredFromTheFirstAttackToTheLast) {
  map_->Show({});
  const auto log = object_->FindBelow<scenes::WorldV3ActivityLogPanelView>();
  log->SetEnabled(true);
  log->AnimateNewEntries(scenes::WorldV3ActivityLogPanelView::Entries(3));
  Frames(0.4f);
  const Ref<Group> cover = log->scene->Get<Group>();
  while (!log->scroller->RowAt(1)) {
    ASSERT_GE(cover->Alpha(), 0.99f);
    Frames(0.01f);
  }
  Frames(0.2f);
  EXPECT_GE(cover->Alpha(), 0.99f);
  Frames(1.7f);
  EXPECT_FALSE(log->scene->Object().IsActive());
  EXPECT_TRUE(log->scroller->RowAt(2));
}

TEST_F(FullMap, TheLogTellsWhenTheGoldenShieldPreventedAllAttacks) {
  using enum WorldV3AttackLogEntryTypes;
  const struct {
    WorldV3AttackLogEntryTypes last;
    const char* title;
  } cases[] = {{AttackGoldenShield, "SHIELD_HOLDS"}, {Attack, "YOU_WERE_ATTACKED"}};
  for (const auto& [last, title] : cases) {
    for (const auto type : {AttackGoldenShield, AttackGoldenShield, last}) {
      world_->AddPendingActivityLogEntry(Land("DE"), {}, type);
    }
    map_->Show({});
    const auto log = object_->FindBelow<scenes::WorldV3ActivityLogPanelView>();
    EXPECT_EQ(log->titleText->Text(), scenes::Say(title));
    log->OnCloseClicked();
    Frames(0.5f);
    map_->SetEnabled(false);
  }
}

TEST_F(FullMap, ALogHiddenWhilePlayingCanBeClosed) {
  map_->Show({});
  const auto log = object_->FindBelow<scenes::WorldV3ActivityLogPanelView>();
  GameObject& screen = log->Place().Parent()->Object();
  const auto lose = [this](const char* code) {
    world_->AddPendingActivityLogEntry(Land(code), {}, WorldV3AttackLogEntryTypes::Takeover);
    world_->Change.Raise();
  };
  lose("ES");
  Frames(0.5f);
  EXPECT_TRUE(log->scene->Object().IsActive());
  screen.SetActive(false);
  screen.SetActive(true);
  EXPECT_FALSE(log->scene->Object().IsActive());
  log->OnCloseClicked();
  EXPECT_FALSE(log->IsShowing());
  screen.SetActive(false);
  lose("DE");
  screen.SetActive(true);
  EXPECT_TRUE(log->scroller->RowAt(1)) << "an attack that the player has not seen must be listed";
}

TEST_F(FullMap, ThePlayerIndicatorDoesNotCoverTheGoldenShieldsTime) {
  object_->Add<WorldV3GoldenShieldController>().SetActivated(true);
  map_->Show({});
  for (const float notch : {0.0f, 50.0f}) {
    Device::PretendInsets({.top = notch});
    Eye().Place().SetPosition(Eye().Place().Position() + Vec3{300, -300, 0});
    Frames(0.5f);
    const Rect& bubble = map_->MapView()->playerBubbleIndicatorView->playerIndicator->Area();
    ASSERT_TRUE(bubble.Object().IsActive());
    int badges = 0;
    for (const Ref<Rect>& other : object_->FindAllBelow<Rect>()) {
      if (other->Object().Name() != "Golden shield" || !other->Object().IsActiveInScene()) continue;
      ++badges;
      EXPECT_GT(other->Center().y - bubble.Center().y, (other->Size().y + bubble.Size().y) / 2) << notch;
    }
    EXPECT_EQ(badges, 1);
  }
  Device::PretendInsets({});
}

TEST_F(FullMap, ThePlayerIndicatorIsHiddenBehindTheLog) {
  map_->Show({});
  const auto bubble = map_->MapView()->playerBubbleIndicatorView;
  EXPECT_FALSE(bubble->playerIndicator->Object().IsActive());
  Eye().Place().SetPosition(Eye().Place().Position() + Vec3{300, 0, 0});
  Frames(0.2f);
  EXPECT_TRUE(bubble->IsVisible());
  map_->ShowActivityLogPanel(false);
  Frames(0.1f);
  EXPECT_FALSE(bubble->IsVisible());
  EXPECT_TRUE(bubble->playerIndicator->Object().IsActive()) << "the indicator must shrink before it disappears";
  Frames(0.3f);
  EXPECT_FALSE(bubble->playerIndicator->Object().IsActive());
  world_->Change.Raise();
  Eye().Place().SetPosition(Eye().Place().Position() + Vec3{300, 0, 0});
  Frames(0.2f);
  EXPECT_FALSE(bubble->IsVisible()) << "the indicator must stay hidden while the log is open";
  EXPECT_FALSE(Eye().IsMobileTouchEnabled()) << "the map behind the log must not react to two fingers";
  object_->FindBelow<scenes::WorldV3ActivityLogPanelView>()->OnCloseClicked();
  Frames(0.2f);
  EXPECT_TRUE(bubble->IsVisible());
}

TEST_F(FullMap, TheMapStaysLockedWhenTheLogClosesOverASelectedCountry) {
  Take("FR");
  map_->Show({});
  Frames(0.1f);
  map_->LookAfter(&Land("FR"));
  Frames(0.5f);
  map_->ShowActivityLogPanel(false);
  object_->FindBelow<scenes::WorldV3ActivityLogPanelView>()->OnCloseClicked();
  EXPECT_FALSE(Eye().IsMobileTouchEnabled());
  map_->LookAfter(nullptr);
  EXPECT_TRUE(Eye().IsMobileTouchEnabled());
}

TEST_F(FullMap, AnOfferedCountryIsVisibleAcrossTheDateLine) {
  for (const WorldV3CountryModel* country : WorldV3Atlas::ActiveCountries()) {
    if (country->code != "CL" && country->code != "NZ") Take(country->code.c_str());
  }
  Take("NZ");
  object_->Get<WorldV3ContinentSegmentationController>()->UnlockContinentAndSave(Land("CL").Continent);
  map_->PlayerCurrentCountry = &Land("NZ");
  WorldV3WorldOpenModel open;
  open.openType = WorldV3WorldOpenTypes::ChooseInstantly;
  map_->Show(open);
  Frames(3);
  const Vec2 pixel = PixelOf("CL");
  EXPECT_TRUE(pixel.x > 0 && pixel.x < width && pixel.y > 0 && pixel.y < height) << pixel.x << ' ' << pixel.y;
}

TEST_F(FullMap, UnfoldingThePhoneAdjustsTheViewOfTheChoice) {
  Take("FR");
  map_->Show({.openType = WorldV3WorldOpenTypes::ChooseInstantly});
  Frames(1);
  const Vec3 place = Eye().Place().Position();
  for (const bool isUnfolded : {true, false}) {
    Window::SetPictureSize(isUnfolded ? std::optional(Vec2{720, 960}) : std::nullopt);
    Frames(1);
    EXPECT_EQ((Eye().Place().Position() - place).Length() < 0.1f, !isUnfolded);
  }
}

TEST_F(FullMap, RepeatedTapsOnNothingLeadBackToTheChoice) {
  Take("FR");
  WorldV3WorldOpenModel open;
  open.openType = WorldV3WorldOpenTypes::ChooseInstantly;
  map_->Show(open);
  Frames(1);
  Eye().Place().SetPosition(Eye().Place().Position() + Vec3{-300, -100, 0});
  const auto isSeen = [this] {
    return std::ranges::any_of(world_->GetPickableCountries(false, true), [](const WorldV3CountryModel* country) {
      const Vec2 pixel = PixelOf(country->code.c_str());
      return pixel.x > 0 && pixel.x < width && pixel.y > 0 && pixel.y < height;
    });
  };
  EXPECT_FALSE(isSeen());
  int seen = 0;
  for (int taps = 0; taps < 12; ++taps) {  // more often than once a second; afterwards the map leads the player back
    Touch(Input::Touch::Press, {width / 2, height / 2});
    Touch(Input::Touch::Release, {width / 2, height / 2});
    Frames(0.4f);
    seen += isSeen();
  }
  EXPECT_GT(seen, 0);
}

TEST_F(FullMap, TheWholeWorldIsCheapToDraw) {
  for (const char* code : {"FR", "BE", "DE", "ES", "IT"}) Take(code);
  map_->Show({});
  Eye().SetIncreasedCameraMaxZoom();
  Eye().Place().SetPosition({33, -1130, -2950});
  Frames(0.2f);
  Look("world");
  EXPECT_LE(Graphics::FrameCounts().drawCalls, 40);
  EXPECT_GT(Graphics::FrameCounts().triangles, 5'000);

  std::set<const Mesh*> meshes;  // meshes of the whole world, and of its parts
  const auto addShown = [&] {
    for (const Ref<Renderer>& renderer : All<Renderer>()) meshes.insert(renderer->ShownMesh().Get());
  };
  addShown();
  Eye().Place().SetPosition({0, 0, -300});
  Frames(0.1f);
  addShown();
  std::size_t bytes = 0;
  for (const Mesh* mesh : meshes) {
    if (!mesh) continue;
    bytes += mesh->vertices.size() * sizeof(Mesh::Vertex);
    for (const std::vector<int>& part : mesh->parts) bytes += part.size() * sizeof(int);
  }
  EXPECT_LT(2 * bytes, 30'000'000u);  // counted twice, since the graphics card has a copy
  map_->SetEnabled(false);
  Frames(0.1f);
  EXPECT_FALSE(map_->IsShown());
}
}  // namespace
}  // namespace game
