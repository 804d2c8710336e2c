#include "game/home/settings/ConsentScreen.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Slider.h"
#include "game/common/helpers/Orders.h"
#include "game/parts/widgets/TapGuard.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/startup/StartupTemplates.h"

namespace scenes {
using namespace game;

void AddConsentScreen(Scene& scene) {
  GameObject& object = scene.AddObject("Consent");
  object.KeepBetweenScenes();
  Canvas& canvas = object.Add<Canvas>();
  canvas.SetOrder(CanvasOrder::Consent);
  Picture& dimmed = canvas.Area().AddChild<Picture>("Screen", Layout::Fill());
  dimmed.SetColor(Color::Black.WithAlpha(0.55f));
  dimmed.SetTakesTouches(true);
  dimmed.Object().SetActive(false);

  Rect& controls = dimmed.Area().AddChild<GuardedGroup>("Controls", Layout::Fill()).Area();
  Rect& panel = kit::AddPanel(controls, "Panel", Layout::Center({900, 1230}), Say("PRIVACY_TITLE"), Hue::Lagoon);
  kit::AddText(panel, "Text", Layout::Top({780, 220}, 110), kit::Lines(50), Say("CONSENT_TEXT"), kit::Ink);
  ConsentScreen& question = object.Add<ConsentScreen>();
  question.screen = dimmed.Object();
  question.ads = kit::AddSwitch(panel, "Personal ads", Layout::Top({792, 144}, 350), Hue::Lagoon, "glyphs/monitor-play",
                                Say("PRIVACY_ADS"));
  question.analytics = kit::AddSwitch(panel, "Usage data", Layout::Top({792, 144}, 518), Hue::Mango, "glyphs/ranking",
                                      Say("PRIVACY_ANALYTICS"));
  question.policy = kit::AddButton(panel, "Policy", Layout::Top({792, 118}, 700), Hue::Milk, Say("PRIVACY_POLICY"));
  question.allowAll =
      kit::AddButton(panel, "Allow all", Layout::Top({640, 144}, 866), Hue::Mango, Say("CONSENT_ALLOW_ALL"));
  question.next = kit::AddButton(panel, "Keep choice", Layout::Top({640, 144}, 1034), Hue::Mango, Say("NEXT"));
}

}  // namespace scenes
