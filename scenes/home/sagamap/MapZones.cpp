/*
 * Builds the coloured regions of the map: eight zones, set five levels apart, that take their
 * names and colours from four lands in turn. AddMapZones fills the SagaMapZoningManager, gives
 * each zone two sights and ends with AddRibbon, which makes the hidden name ribbon that the
 * manager refers to. BesidePath moves a sight from its rough place in the zone to the side of the
 * path when it starts.
 */
#include <cmath>

#include "engine/render/Material.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Picture.h"
#include "game/home/sagamap/SagaMapZoningManager.h"
#include "scenes/home/sagamap/MapPath.h"
#include "scenes/home/sagamap/MapPieces.h"
#include "scenes/home/sagamap/SagaMapTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

namespace {
constexpr int zoneCount = 8;
struct Land {
  const char *name, *color;
};
constexpr Land lands[] = {{"ZONE_WINDMILL", "19B3E6"},  // in the order of the sights
                          {"ZONE_LIGHTHOUSE", "3C97F2"},
                          {"ZONE_BALLOON", "6A93F7"},
                          {"ZONE_MUSHROOM", "18BFB4"}};

// Places the object beside the nearest level of the path, wherever its zone begins, but not behind a boss.
class BesidePath : public Component {
  void OnStart() override {
    int level = static_cast<int>(std::lround(Place().Position().z / levelSpacing));
    // Level 16 has the remainder 6, so a sight there moves on to 17; a sight at 13 stays.
    if (level % 10 == 6) ++level;
    Place().SetPosition(BesideLevel(level));
  }
};

void AddRibbon(Rect& screen, SagaMapZoningManager& zones) {
  Rect& ribbon = screen.AddPanel("Zone", Layout::Top({464, 80}, 188));
  ribbon.AddChild<Drawing>("Edge", Layout::Fill()).SetPainter([](Brush& brush, Vec2 size) {
    Moulded(brush).Shadow({4, -10}, size - Vec2{8, 0}, 40, 14, kit::Ink.WithAlpha(0.35f));
    brush.Box({}, size, {.bottom = Color::Hex("E6DEFA"), .rounding = 40});
  });
  ribbon.Object().SetActive(false);
  ribbon.Place().SetChildIndex(0);  // behind the tips of buttons
  Picture& face = ribbon.AddChild<Picture>("Face", Layout::Fill(7));
  // The face is inset by 7, so 40 - 7 = 33 keeps its corners parallel to those of the edge.
  face.SetRounding(33);
  face.SetMoulded(true);
  zones.zoneRibbon = ribbon.Place();
  zones.zoneRibbonImage = face;
  zones.zoneNameText = kit::AddText(ribbon, "Name", Layout::Center({400, 62}), kit::Outlined(38, "1F3F9C", "1F3F9C"));
}
}  // namespace

void AddMapZones(GameObject& map, Rect& screen, const Ref<Material>& water) {
  SagaMapZoningManager& zones = map.Add<SagaMapZoningManager>();
  zones.waterGround = water;
  zones.liesAhead = true;
  zones.beginsWithOwn = true;
  zones.zoneSwitchOffset = {0, 0, -6};  // the origin of a zone is its first level
  GameObject& parent = map.AddChild("Zones");
  parent.SetActive(false);
  zones.zonesParent = parent.Place();
  for (int i = 0; i < zoneCount; ++i) {
    // With four lands, zone 5 gets lands[1] again. AddMapSight gets the same wrapped index, so
    // name, colour and sight only match while both orders agree.
    const Land& land = lands[i % std::ssize(lands)];
    const auto at = [](int level) { return Pose{.position = {0, 0, static_cast<float>(level) * levelSpacing}}; };
    // Zone 2 begins at level 10, which puts its sights near levels 11 and 13.
    GameObject& zone = parent.AddChild("Zone", at(5 * i));
    for (const int level : {1, 3}) {
      GameObject& sight = AddMapSight(zone, i % static_cast<int>(std::ssize(lands)));
      sight.Place().SetLocalPosition(at(level).position);
      sight.Add<BesidePath>();
    }
    // The three lists are filled in the same pass, so one index means the same zone in each of
    // them.
    zones.zonesRuntimeObjects.push_back(zone);
    zones.zonesNames.push_back(Say(land.name));
    zones.zonesColors.push_back(Color::Hex(land.color));
  }
  AddRibbon(screen, zones);
}

}  // namespace scenes
