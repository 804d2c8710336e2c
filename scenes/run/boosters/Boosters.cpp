/*
 * Sets up the boosters of the gameplay scene in two steps. AddBoosterManagers puts the managers on
 * one object and sets their values; AddBoosterHud later finds them there and gives each its flash,
 * and the fever also its button. The second step therefore needs the first to have run on the same
 * object.
 */
#include "engine/render/Material.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/run/boosters/BoosterFlash.h"
#include "game/run/boosters/BoosterMobView.h"
#include "game/run/boosters/BoostersManager.h"
#include "game/run/boosters/MegaFeverBoostManager.h"
#include "game/run/boosters/MegaFeverBoosterButtonUI.h"
#include "game/run/boosters/MidasHandBoostManager.h"
#include "game/run/boosters/ShieldBoostManager.h"
#include "scenes/kit/Kit.h"
#include "scenes/run/boosters/BoosterTemplates.h"

namespace scenes {
using namespace game;

void AddBoosterManagers(GameObject& managers) {
  BoostersManager& boosters = managers.Add<BoostersManager>();
  boosters.offersEmptyOnes = false;
  // Needs the ScenePopupBindings on this object beforehand. It ties the popup's request to the
  // member through which the manager reaches the view.
  managers.Get<ScenePopupBindings>()->Bind(GamePopupRequests::Boosters, boosters, &BoostersManager::boostersMobView);
  managers.Add<ShieldBoostManager>();
  managers.Add<MegaFeverBoostManager>();
  MidasHandBoostManager& hand = managers.Add<MidasHandBoostManager>();
  // The shared material of the rings, the same one from which RingPaint reads the colour for
  // splats.
  hand.platformMat = Material::Named("ring");
  hand.platformGoldColor = Color::Hex("E0921C");
  hand.scaleForce = {0.12f, 0.12f, 0.12f};  // small enough for the ball to fall between them
  hand.ringsAtRest = 2;
  hand.flashingSpeed = 0.02f;
  hand.goldStays = 4;
  hand.midasRing = Template::Named("Midas ring");
}

namespace {
BoosterFlash& AddFlash(Rect& screen, BoostersManager::BoosterType type) {
  // Both panels are small because they serve as middle points: the rays and the picture are
  // centred on them and reach far beyond their edges.
  Rect& area = screen.AddPanel("Booster flash", Layout::Center({10, 10}, {0, -230}));  // below the ball
  Rect& content = area.AddPanel("Content", Layout::Center({10, 10}));
  kit::AddSunRays(content, Layout::Center({640, 640}), Color::White.WithAlpha(0.6f));
  kit::AddPicture(content, "Picture", Layout::Center({330, 330}), BoostersManager::PictureOf(type));
  BoosterFlash& flash = area.Object().Add<BoosterFlash>();
  // The component sits on the outer panel and gets the inner one, so it is not itself part of the
  // content that it controls.
  flash.content = content.Place();
  flash.stay = 0.65f;  // short, since the ball is already falling
  flash.fxDuration = 0.35f;
  return flash;
}

void AddFeverButton(MegaFeverBoostManager& fever, Rect& screen) {
  Rect& area = screen.AddPanel("Fever booster", Layout::Bottom({300, 300}, 150));
  MegaFeverBoosterButtonUI& gauge = area.Object().Add<MegaFeverBoosterButtonUI>();
  Rect& container = area.AddPanel("Container", Layout::Fill());
  gauge.rays = kit::AddSunRays(container, Layout::Center({620, 620}), Color::White.WithAlpha(0.8f)).Place();
  Picture& edge = container.AddChild<Picture>("Edge", Layout::Fill());
  edge.SetColor(Color::White);
  // Half the side of 300, which makes the square a disc. The track is inset by 12 on each side, so
  // it measures 276 and needs 138.
  edge.SetRounding(150);
  Picture& track = container.AddChild<Picture>("Track", Layout::Fill(12));
  track.SetColor(kit::Ink);
  track.SetRounding(138);
  // Has the size of the track and lies on it: while the gauge is partly filled, from the bottom
  // up, the dark track shows in the rest.
  Picture& fill = kit::AddPicture(container, "Gauge", Layout::Fill(12), "sprites/disc");
  fill.SetTint(Color::Hex("FF8A1E"));
  fill.SetFilling(Picture::Filling::Up);
  gauge.fill = fill;
  kit::AddPicture(container, "Fire", Layout::Center({190, 190}), "icons/fire!");
  gauge.hand = kit::AddHand(container, {150, -110}).Object();
  // Added after the pictures and as large as the container, so a touch anywhere on the button
  // reaches it.
  gauge.touch = container.AddChild<TouchArea>("Dive", Layout::Fill());
  gauge.container = container.Place();
  fever.boosterButtonUI = gauge;
}
}  // namespace

void AddBoosterHud(GameObject& managers, Rect& screen) {
  using Type = BoostersManager::BoosterType;
  // Get finds the managers that AddBoosterManagers has added, so this must not be called before
  // it.
  managers.Get<ShieldBoostManager>()->fx = AddFlash(screen, Type::Shield);
  managers.Get<MegaFeverBoostManager>()->fx = AddFlash(screen, Type::Fever);
  BoosterFlash& hand = AddFlash(screen, Type::MidasHand);
  // Replaces the 0.35 seconds from AddFlash, so this flash lasts longer than the other two; its
  // `stay` remains 0.65.
  hand.fxDuration = 0.8f;
  hand.secondsToVanish = 0.35f;
  managers.Get<MidasHandBoostManager>()->fx = hand;
  managers.Get<MidasHandBoostManager>()->fxDistance = 400;
  AddFeverButton(*managers.Get<MegaFeverBoostManager>(), screen);
}

}  // namespace scenes
