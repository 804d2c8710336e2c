/*
 * Turns one log entry into a full-screen animation. Play fills in the rival, the text and the
 * flag, shows the objects that fit the entry's type, starts one of three animations and returns
 * the time it needs. An axe flies in for both kinds of shield, while a takeover stamps the rival's
 * face on the flag. The impact is timed by `hit`, so that movement, sound and vibration coincide.
 * AddAttackScene must have placed the pieces before Play can use them, and Hide fades out and then
 * deactivates the scene.
 */
#include "scenes/world/panels/AttackScene.h"

#include "engine/audio/Sound.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/parts/vibration/HapticController.h"
#include "game/world/state/WorldV3StateModel.h"
#include "scenes/kit/Say.h"
#include "scenes/world/panels/PanelPieces.h"

namespace scenes {
using namespace game;

namespace {
constexpr float hit = 0.42f;  // seconds until the axe arrives
constexpr Vec2 middle{0, 170};
constexpr float axeSize = 330;

// Half the diagonal of the 330 square is about 233, less than the 247.5 added here, so no corner
// of the axe shows at any angle. On a canvas 1080 wide the result is 540 + 247.5 = 787.5.
float BesideScreen() { return Canvas::ScreenSize().x / 2 + axeSize * 0.75f; }  // far enough for the turning axe
}  // namespace

std::string ActionText(const WorldV3AttackLogEntryModel& entry) {
  using enum WorldV3AttackLogEntryTypes;
  // This text names no country, so it returns before the country is looked up.
  if (entry.type == AttackGoldenShield) return Say("LOG_PREVENTED");
  const std::string country = entry.country.model ? entry.country.model->Title() : "?";  // the country no longer exists
  return Say(entry.type == Takeover ? "LOG_CAPTURED" : "LOG_ATTACKED", country);
}

float AttackScene::Play(const WorldV3AttackLogEntryModel& entry) {
  using enum WorldV3AttackLogEntryTypes;
  // Must come first: a fade begun by Hide would otherwise end by deactivating the object in the
  // middle of this attack.
  StopTweens(Object());
  const Ref<Group> group = Get<Group>();
  if (!Object().IsActive()) group->SetAlpha(0);  // if the object is active, the last attack is still visible
  Object().SetActive(true);
  group->FadeTo(1, 0.1f).Play(this);
  shield->Object().SetActive(entry.type == Attack);
  goldenShield->Object().SetActive(entry.type == AttackGoldenShield);
  flag->Object().SetActive(entry.type == Takeover);
  axe->Object().SetActive(entry.type != Takeover);
  face->SetSprite(entry.player.profilePicture);
  who->SetText(entry.player.playerName);
  what->SetText(ActionText(entry));
  flagPicture->SetSprite(entry.country.model ? entry.country.model->Flag() : "");
  if (entry.type == Takeover) {
    LoseCountry();
    // The face lands at 0.42 + 0.22 = 0.64 seconds, which leaves about half a second to look at
    // the stamped flag.
    return 1.2f;
  }
  entry.type == Attack ? BreakShield() : HoldShield();
  // Covers the longest part, the falling halves, which end at 0.42 + 0.9 = 1.32 seconds.
  return 1.5f;
}
void AttackScene::Hide() {
  // The object stays active until the fade has ended, so a Play during the fade goes on from the
  // current opacity instead of starting at 0.
  Sequence().Then(Get<Group>()->FadeTo(0, 0.1f)).Call([this] { Object().SetActive(false); }).Play(this);
}
// Stops a pending hit, since it must not vibrate after the player has skipped the scene.
void AttackScene::OnDisabled() { StopTweens(this); }

// Springs the shield `aim` up while the axe waits, then moves and turns the axe from 0.42 - 0.22 =
// 0.2 seconds until `hit`. The callers add what the shield and the axe do afterwards, delayed by
// `hit` as well.
void AttackScene::Strike(Rect& aim, const char* impact) {
  SpringUp(aim.Place(), 0.25f).Play(this);
  axe->SetPosition({BesideScreen(), middle.y + 560});
  // BreakShield leaves the axe shrunk to 0, so the next attack has to restore its size.
  axe->Place().SetScale(1);
  axe->MoveTo(middle + Vec2{150, 110}, 0.22f).Delay(hit - 0.22f).Ease(Ease::InQuad).Play(this);
  // Has the same delay, length and easing as the move, so the turn from -80 to 25 degrees ends
  // exactly when the axe arrives.
  Change(-80, 25, 0.22f,
         [this](double turn) { axe->Place().SetLocalRotation(Rotation::Euler(0, 0, static_cast<float>(turn))); })
      .Ease(Ease::InQuad)
      .Delay(hit - 0.22f)
      .Play(this);
  // Only the pointer `impact` is kept until the hit, so callers must pass text that lives that
  // long, such as a literal.
  CallAfter(this, Seconds(hit), [this, impact] { Hit(impact); });
}

void AttackScene::Hit(const char* impact) {
  HapticController::Play(HapticPreset::Heavy);
  Get<Sound>()->PlayOnce(impact);
}

// The halves of the shield fall apart.
void AttackScene::BreakShield() {
  Strike(*shield, "ATTACK_IMPACT");
  // On a canvas 1920 high this is 960 + 700 = 1660.
  const float depth = Canvas::ScreenSize().y / 2 + 700;  // below the screen, also on a tall phone
  const auto fall = [this, depth](Rect& half, float side) {
    // Each half is 210 wide, so 105 to either side makes them meet in the middle as a whole
    // shield. The reset is needed because an earlier attack left them fallen and turned.
    half.SetPosition({side * 105, 0});
    half.Place().SetLocalRotation({});
    // Linear, because the formula for the height already contains the acceleration. `half` refers
    // to the Rect in the scene and not to a local variable, so the tween can use it after this
    // method has returned.
    Change(0, 1, 0.9f,
           [&half, side, depth](double now) {
             const float t = static_cast<float>(now);
             // A small toss upwards, then a fall that grows with the square of the time. With a
             // depth of 1660 a half ends at 200 - 1660 = -1460, measured from the shield's centre,
             // and has drifted from 105 to 335 sideways.
             half.SetPosition({side * (105 + 230 * t), 200 * t - depth * t * t});
             half.Place().SetLocalRotation(Rotation::Euler(0, 0, -side * 38 * t));
           })
        .Ease(Ease::Linear)
        .Delay(hit)
        .Play(this);
  };
  fall(*leftHalf, -1);
  fall(*rightHalf, 1);
  axe->Place().ScaleTo(0, 0.25f).Ease(Ease::InBack).Delay(hit + 0.25f).Play(this);
}

void AttackScene::HoldShield() {
  Strike(*goldenShield, "SHIELD_IMPACT");
  goldenShield->Place().ScaleTo(1.2f, 0.4f).Punch().Delay(hit).Play(this);
  // Starts 0.02 seconds after the hit, when the incoming move has ended, so that two moves don't
  // set the position at once.
  axe->MoveTo({BesideScreen(), middle.y + 420}, 0.45f).Delay(hit + 0.02f).Play(this);
}

// Stamps the rival's face on the flag.
void AttackScene::LoseCountry() {
  SpringUp(flag->Place(), 0.3f).Play(this);
  // Scale 0 hides the face during the pause. At `hit` it appears four times as large and shrinks
  // onto the flag, and the sound follows when it lands.
  rival->Place().SetScale(0);
  Sequence()
      .Pause(hit)
      .Call([this] { rival->Place().SetScale(4); })
      .Then(rival->Place().ScaleTo(1, 0.22f).Ease(Ease::InQuad))
      .Call([this] { Hit("ATTACK_IMPACT"); })
      .Then(flag->Place().ScaleTo(0.9f, 0.25f).Punch())
      .Play(this);
}

// Draws one half of the shield sprite. `from` is the left edge of the part as a fraction of the
// sprite's width: 0 takes 0 to 0.5, and 0.5 takes 0.5 to 1. Both halves lie in the centre until
// BreakShield moves them apart.
static Drawing& AddHalf(Rect& shield, const char* name, float from) {
  Drawing& half = shield.AddChild<Drawing>(name, Layout::Center({210, 420}));
  half.SetPainter([from](Brush& brush, Vec2 size) {
    if (const Sprite* const sprite = Sprite::Named("icons/shield!")) {
      brush.Picture({}, size, *sprite, {.from = {from, 0}, .to = {from + 0.5f, 1}});
    }
  });
  return half;
}

AttackScene& AddAttackScene(Rect& screen) {
  Rect& cover = screen.AddPanel("Attack", Layout::Fill(-400));
  // Play and Hide need the Group for fading, and Hit needs the Sound.
  cover.Object().Add<Group>();
  cover.Object().Add<Sound>();
  AttackScene& scene = cover.Object().Add<AttackScene>();
  Picture& shade = kit::AddPicture(cover, "Shade", Layout::Fill(), "");
  shade.SetColor(kit::Ink.WithAlpha(0.97f));
  shade.SetTakesTouches(true);
  kit::AddRays(cover, Layout::Center({1900, 1900}, middle), 0.28f);

  scene.shield = cover.AddPanel("Shield", Layout::Center({420, 420}, middle));
  scene.leftHalf = AddHalf(*scene.shield, "Left half", 0).Area();
  scene.rightHalf = AddHalf(*scene.shield, "Right half", 0.5f).Area();

  Rect& golden = cover.AddPanel("Golden shield", Layout::Center({460, 460}, middle));
  // The dark layer comes first and the smaller bright one covers it, which leaves a rim of (460 -
  // 400) / 2 = 30.
  for (const auto& [size, color] : {std::pair(460.0f, "A8540A"), std::pair(400.0f, "FFC62E")}) {
    Picture& layer = kit::AddPicture(golden, "Layer", Layout::Center({size, size}), "glyphs/shield");
    layer.SetTint(Color::Hex(color));
  }
  kit::AddPicture(golden, "Star", Layout::Center({180, 180}, {0, 16}), "icons/star!");
  scene.goldenShield = golden;
  scene.axe = kit::AddPicture(cover, "Axe", Layout::Center({axeSize, axeSize}, middle), "icons/axe!").Area();

  Rect& flag = cover.AddPanel("Flag", Layout::Center({560, 410}, middle));
  scene.flag = flag;
  scene.flagPicture = AddCountryFlag(flag, Layout::Fill());
  scene.rival = flag.AddPanel("Rival", Layout::Center({230, 230}));
  scene.face = kit::AddAvatar(*scene.rival, "Face", Layout::Center({230, 230}), "");

  // Above the shield, whose halves fall down, and beside the button to close the panel.
  TextStyle name = kit::Title(84, Hue::Coral), action = kit::Title(56);
  name.smallestSize = action.smallestSize = 30;
  scene.who = kit::AddText(cover, "Who", Layout::Center({760, 110}, {0, 580}), name);
  scene.what = kit::AddText(cover, "What", Layout::Center({760, 90}, {0, 480}), action);
  // Play takes an inactive object as the sign to fade in from 0.
  cover.Object().SetActive(false);
  return scene;
}

}  // namespace scenes
